/** The row whose label or prompt a message contains, the longest of them: "请输入提醒内容" is about "提醒内容". */
export function fieldNamedIn(message: string, form: HTMLElement) {
  const lengthIn = (field: Element) => {
    const texts = [...field.querySelectorAll('label, .empty')].map(({ textContent }) => textContent.trim())
    const prompts = [...field.querySelectorAll<HTMLInputElement>('input, textarea')].map(
      one => one.placeholder,
    )
    return Math.max(
      0,
      ...[...texts, ...prompts].filter(text => message.includes(text)).map(text => text.length),
    )
  }
  const [longest] = [...form.querySelectorAll('.form-field')]
    .map(field => ({ field, length: lengthIn(field) }))
    .sort((a, b) => b.length - a.length)
  return longest?.length ? longest.field : undefined
}
