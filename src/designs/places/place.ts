import { onUnmounted, shallowReactive } from 'vue'
import { usePage } from '@/framework/pages'
import { currentPosition, type LocationFailure } from '@/phone/location'
import { noReply, outcomeText } from '@/service/call'
import { GetMapKeyFv_V1, type KeyType, type Place, placeAt, transformWGS84ToGCJ02 } from './mapService'

const failures: Record<LocationFailure, string> = {
  forbidden: '请在手机设置中允许使用位置信息',
  unknown: '地图调用失败，请重新进入页面',
}

interface Options {
  /** What is asked before a second attempt. */
  question: string
  /** For how long a place still counts when the user comes back to the page, in milliseconds. */
  staysFor?: number
}

/**
 * Where the user is. It is looked for each time the page is shown, so that nobody stays at a former place:
 *
 *   const place = usePlace({ question: '确定刷新页面吗?' })
 *   …
 *   const found = await place.sure()
 *   if (found) openPage(…)
 */
export function usePlace({ question, staysFor = 0 }: Options) {
  const page = usePage()
  const place = shallowReactive({
    found: undefined as Place | undefined,
    /** Why the latest attempt found nothing. */
    failure: '',
    sure,
  })
  let attempt: Promise<void> = Promise.resolve()
  let latest = 0
  let time = 0
  /** The user has asked for the latest attempt. */
  let repeated = false

  /** Tries the keys of these types, one after the other. */
  async function find(types: KeyType[]): Promise<Place | string> {
    let position: ReturnType<typeof currentPosition> | undefined
    for (const type of types) {
      // The phone looks for its position while the key is on its way.
      position ??= currentPosition()
      const { value: key, ...reply } = await GetMapKeyFv_V1(type)
      if (!['1000', '0001', noReply].includes(reply.code)) return outcomeText(reply)
      if (!key) continue
      const at = await position
      if (at === 'forbidden') return failures.forbidden
      const found = at !== 'unknown' && (await placeAt(transformWGS84ToGCJ02(at), key))
      if (found) return found
      if (at === 'unknown') position = undefined
    }
    return failures.unknown
  }

  function look(types: KeyType[]) {
    const number = ++latest
    Object.assign(place, { found: undefined, failure: '' })
    attempt = find(types).then(outcome => {
      if (number !== latest) return
      if (typeof outcome === 'string') place.failure = outcome
      else place.found = outcome
      time = Date.now()
    })
  }

  /** The place, once the attempt under way has ended. When it has failed the user can ask for another one. */
  async function sure() {
    let awaited
    while (awaited !== attempt) await page.during('定位中...', (awaited = attempt))
    if (place.found) return place.found
    if (repeated) return void page.say(place.failure)
    if (!(await page.ask(question))) return
    repeated = true
    look(['1'])
  }

  page.onShow(() => {
    if (place.found && Date.now() - time < staysFor) return
    repeated = false
    look(['0', '1'])
  })
  onUnmounted(() => latest++)
  return place
}
