import { chooseFiles } from './fileInput'
import { native } from './platform'

export interface Contact {
  name: string
  phones: string[]
}

/** The phone's address book, in its own order. Fails when the user doesn't allow it to be read. */
export async function readContacts(): Promise<Contact[]> {
  if (!native) return chooseContacts(true)
  const { Contacts } = await import('@capacitor-community/contacts')
  const { contacts } = await Contacts.getContacts({ projection: { name: true, phones: true } })
  return contacts.map(fromPhone)
}

/** Opens the phone's contact chooser; undefined when the user closes it. */
export async function pickContact(): Promise<Contact | undefined> {
  if (!native) return (await chooseContacts(false))[0]
  const { Contacts } = await import('@capacitor-community/contacts')
  const { contact } = await Contacts.pickContact({ projection: { name: true, phones: true } })
  return contact && fromPhone(contact)
}

const fromPhone = (contact: {
  name?: { display: string | null }
  phones?: { number: string | null }[]
}): Contact => ({
  name: contact.name?.display ?? '',
  phones: (contact.phones ?? []).flatMap(({ number }) => number ?? []),
})

/** Some phones' browsers have a contact chooser. */
interface ContactChooser {
  select(properties: string[], options: { multiple: boolean }): Promise<{ name?: string[]; tel?: string[] }[]>
}

/** A browser reads no address book: the user chooses from it or, without a chooser, a file exported from one. */
async function chooseContacts(multiple: boolean): Promise<Contact[]> {
  const { contacts } = navigator as { contacts?: ContactChooser }
  if (contacts) {
    const chosen = await contacts.select(['name', 'tel'], { multiple })
    return chosen.map(({ name, tel }) => ({ name: name?.[0] ?? '', phones: tel ?? [] }))
  }
  const [file] = await chooseFiles({ accept: '.vcf,text/vcard' })
  return file ? readCards(await file.text()) : []
}

const readCards = (text: string) =>
  text
    .split(/^BEGIN:VCARD/im)
    .slice(1)
    .map(card => ({
      name: /^FN[^:]*:(.*)/im.exec(card)?.[1]!.trim() ?? '',
      phones: [...card.matchAll(/^(?:\w+\.)?TEL[^:]*:(?:tel:)?(.*)/gim)].map(([, number]) => number!.trim()),
    }))
