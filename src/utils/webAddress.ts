/** The address when it leads to a web page, else the empty text: other schemes could run code or open other apps. */
export const webAddress = (address: string) => (/^https?:\/\/[^/\s]/i.test(address) ? address : '')
