import { type Attachment, storedAttachment } from '@/designs/media/attachments'
import { storedPicture } from '@/designs/media/storedPictures'
import { picture } from '@/service/addresses'
import { type Reply, type RequestFields, rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

/** A named place in which a step collects pictures, or other files. */
export interface Slot {
  name: string
  /** How many lie in it. */
  count: string
  load(): Promise<Reply<Attachment[]>>
}

/** The slots of a process or step, in two groups; names, counts and steps are joined by ",", and belong together by place. */
export interface SlotTexts {
  strTwba?: string
  strTwbaC?: string
  strTwbaid?: string
  strTwba2?: string
  strTwbaC2?: string
  strTwbaid2?: string
}

/** A stored picture among files, however its name ends. */
export const pictureFile = (path?: string, addressOf?: typeof picture): Attachment => ({
  kind: 'picture',
  extension: '',
  address: storedPicture(path, addressOf).small,
})

async function pictures(operation: string, fields: RequestFields): Promise<Reply<Attachment[]>> {
  const reply = await serviceCall<{ tplj?: string }[]>(operation, { ...loginFields(), ...fields })
  return { ...reply, value: rowsOf(reply).map(({ tplj }) => pictureFile(tplj, picture)) }
}

async function files(operation: string, fields: RequestFields): Promise<Reply<Attachment[]>> {
  const reply = await serviceCall<{ wjlj?: string }[]>(operation, { ...loginFields(), ...fields })
  return { ...reply, value: rowsOf(reply).map(({ wjlj }) => storedAttachment(wjlj, picture)) }
}

function slots(
  names: string | undefined,
  counts = '',
  steps = '',
  load: (name: string, step: string) => ReturnType<Slot['load']>,
): Slot[] {
  const [countOf, stepOf] = [counts.split(','), steps.split(',')]
  return (names ?? '')
    .split(',')
    .map((name, place) => ({
      name,
      count: countOf[place] ?? '',
      load: () => load(name, stepOf[place] ?? ''),
    }))
    .filter(({ name }) => name)
}

/** Those of all steps of a process, as lists show them. */
export const slotsOfProcess = (strLcjlid: string, of: SlotTexts) => [
  ...slots(of.strTwba, of.strTwbaC, of.strTwbaid, (strTpmc, strJdid) =>
    pictures('GetLcjdTwbaTpFv', { strLcjlid, strJdid, strTpmc }),
  ),
  ...slots(of.strTwba2, of.strTwbaC2, of.strTwbaid2, (strWjmc, strJdid) =>
    files('GetLcjdTwbaWjFv', { strLcjlid, strJdid, strWjmc }),
  ),
]

/** Those of one step. */
export const slotsOfStep = (strLcid: string, of: SlotTexts) => [
  ...slots(of.strTwba, of.strTwbaC, '', strTpmc => pictures('GetLcjdXqTwbaTpFv', { strLcid, strTpmc })),
  ...slots(of.strTwba2, of.strTwbaC2, '', strWjmc => files('GetLcjdXqTwbaWjFv', { strLcid, strWjmc })),
]
