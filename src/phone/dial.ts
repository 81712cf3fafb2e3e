/** Opens the phone's dialler with the number; the user starts the call there. */
export function dial(number: string) {
  const link = document.createElement('a')
  link.href = `tel:${number.replace(/[^\d+*#,;]/g, '').replaceAll('#', '%23')}`
  link.click()
}
