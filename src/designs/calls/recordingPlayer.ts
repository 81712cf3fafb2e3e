import { onUnmounted, shallowReactive } from 'vue'
import { usePage } from '@/framework/pages'
import { CheckMkczqx, type Owner } from '@/service/rights'
import { readTime } from '@/utils/util'

/** What a tap on a row's play control asks for. */
interface Recording {
  address: string
  /** Who made the call. */
  owner: Owner
  /** See `recordingReady`. */
  ready: boolean
}

/**
 * Recordings reach the service half an hour after the end of their call. Whether one without a known end counts as
 * ready differs from page to page.
 */
export function recordingReady(endTime: string | null | undefined, withoutEnd = false) {
  if (!endTime) return withoutEnd
  const hours = (Date.now() - Number(readTime(endTime))) / 3_600_000
  return Number(hours.toFixed(2)) > 0.5
}

/** What played last, on whichever page: a recording ends the one before. */
let latest: { pause(): void } | undefined

/**
 * The page's one player for call recordings. A row shows its pause control while `playing` is the address of its
 * recording, so it finds its state again when the rows are loaded anew. Playing goes on under other pages and ends
 * with this one.
 */
export function useRecordingPlayer() {
  const page = usePage()
  const audio = new Audio()
  let taps = 0

  const player = shallowReactive({
    playing: '',

    async play({ address, owner, ready }: Recording) {
      const tap = ++taps
      const allowed = await CheckMkczqx('通话信息', '播放', owner)
      // Only the latest tap counts.
      if (tap !== taps || allowed === undefined || !page.onTop) return
      if (!allowed) return page.say('该用户没有播放权限')
      if (!ready) return page.say('录音未同步,请在PC端同步')
      if (latest !== player) latest?.pause()
      latest = player
      if (address !== loaded) audio.src = loaded = address
      player.playing = address
      audio.play().catch(() => player.playing === address && failed())
    },

    /** The next `play` of the same recording goes on from here. */
    pause() {
      taps++
      player.playing = ''
      audio.pause()
    },
  })

  let loaded = ''
  const failed = () => (player.playing = loaded = '')
  audio.onended = () => (player.playing = '')
  audio.onerror = failed
  onUnmounted(() => {
    player.pause()
    audio.removeAttribute('src')
  })
  return player
}
