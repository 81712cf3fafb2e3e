/** Hands a number to the phone's own app for this kind of link. */
function open(kind: 'tel' | 'sms', number: string) {
  const link = document.createElement('a')
  link.href = `${kind}:${number.replace(/[^\d+*#,;]/g, '').replaceAll('#', '%23')}`
  link.click()
}

/** Opens the phone's dialler with the number; the user starts the call there. */
export const dial = (number: string) => open('tel', number)

/** Opens the phone's text messages with a new one to the number. */
export const writeTextMessage = (number: string) => open('sms', number)
