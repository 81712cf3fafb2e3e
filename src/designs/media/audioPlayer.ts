import { onUnmounted, shallowReactive } from 'vue'

/** What played last, on whichever page: a sound ends the one before. */
let latest: { pause(): void } | undefined

/**
 * The page's one player for sounds. A row shows its pause control while `playing` is the address of its sound, so it
 * finds its state again when the rows are loaded anew. Playing goes on under other pages and ends with this one.
 */
export function useAudioPlayer({ ended = () => {} } = {}) {
  const audio = new Audio()
  let loaded = ''

  const player = shallowReactive({
    playing: '',

    play(address: string) {
      if (latest !== player) latest?.pause()
      latest = player
      if (address !== loaded) audio.src = loaded = address
      player.playing = address
      audio.play().catch(() => player.playing === address && failed())
    },

    /** The next `play` of the same sound goes on from here. */
    pause() {
      player.playing = ''
      audio.pause()
    },
  })

  const failed = () => (player.playing = loaded = '')
  audio.onended = () => {
    player.playing = ''
    ended()
  }
  audio.onerror = failed
  onUnmounted(() => {
    player.pause()
    audio.removeAttribute('src')
  })
  return player
}
