/** The address when it leads to a web page, else the empty text: other schemes could run code or open other apps. */
export const webAddress = (address: string) => (/^https?:\/\/[^/\s]/i.test(address) ? address : '')

/** What an encoded text says. A bare "%", as in "首付30%", stands for itself; a text in another character set stays as it is. */
export function decoded(text: string) {
  try {
    return decodeURIComponent(text.replace(/%(?![\da-f]{2})/gi, '%25'))
  } catch {
    return text
  }
}
