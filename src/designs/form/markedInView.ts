import { type Ref, watch } from 'vue'

/** Scrolls a list of choices to the marked ones when it appears: they may stand far down. */
export const useMarkedInView = (choices: Readonly<Ref<HTMLElement | null>>) =>
  watch(choices, element => {
    for (const one of element?.querySelectorAll('[aria-pressed=true]') ?? [])
      one.scrollIntoView({ block: 'center' })
  })
