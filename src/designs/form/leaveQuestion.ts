import { inject, onUnmounted } from 'vue'
import { backCloses, openPageKey, usePage, userGoesBack } from '@/framework/pages'

/**
 * Once `unsent` was called, whoever goes back is asked first, so that a slip of the thumb costs nobody what was typed.
 * Without a `question` the way back is free.
 */
export function useLeaveQuestion(question: () => string | undefined) {
  const page = usePage()
  // A page that was opened to choose something may still lie over it.
  const own = inject(openPageKey)
  let withdraw: (() => void) | undefined

  function unsent() {
    withdraw ??= backCloses(async () => {
      withdraw = undefined
      const text = question()
      // The outcome of a save would cover the question.
      if (text) page.hush()
      if (!text || (await page.ask(text))) userGoesBack()
      else unsent()
    }, own)
  }
  onUnmounted(() => withdraw?.())
  return unsent
}
