import { useAudioPlayer } from '@/designs/media/audioPlayer'
import { usePage } from '@/framework/pages'
import { CheckMkczqx, type Owner } from '@/service/rights'
import { now, readTime } from '@/utils/dates'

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
export function recordingReady(endTime: string | undefined, withoutEnd = false) {
  if (!endTime) return withoutEnd
  const hours = (Number(now()) - Number(readTime(endTime))) / 3_600_000
  return Number(hours.toFixed(2)) > 0.5
}

/**
 * The page's one player for call recordings: an audio player that asks first whether the user may listen. Everything
 * that a row does with it is in `PlayButton.vue`.
 */
export function useRecordingPlayer() {
  const page = usePage()
  const audio = useAudioPlayer()
  let taps = 0

  return {
    /** The address of the recording that is playing. */
    get playing() {
      return audio.playing
    },

    async play({ address, owner, ready }: Recording) {
      const tap = ++taps
      const allowed = await CheckMkczqx('通话信息', '播放', owner)
      // Only the latest tap counts.
      if (tap !== taps || !page.onTop) return
      if (!allowed) return page.say(allowed === false ? '该用户没有播放权限' : '网络请求失败，请重试')
      if (!ready) return page.say('录音未同步,请在PC端同步')
      audio.play(address)
    },

    pause() {
      taps++
      audio.pause()
    },
  }
}
