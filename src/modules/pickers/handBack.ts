import { type BusEvents, EventBus } from '@/designs/company/EventBus'
import { publishedRow } from '@/designs/configured-form/formRows'
import { usePage } from '@/framework/pages'

/**
 * The ways in which a picker hands its choice to the page below it; each of them then goes back. Which fields it sets
 * there stands at the call: `onloadsx` 1 makes the opener load or draw its rows again, and some openers would lose
 * rows that aren't saved yet.
 */
export function useHandBack() {
  const page = usePage()

  return {
    /** Writes into the form row that the picker was opened for, and tells the form. Other openers get nothing. */
    fillRow(value: string, fields: Record<string, unknown> = { onloadsx: 1 }) {
      const row = publishedRow(page.query)
      if (row) {
        row.khvalue = value
        page.tellBelow(fields)
      }
      page.back()
    },

    tellOpener(fields: Record<string, unknown>) {
      page.tellBelow(fields)
      page.back()
    },

    /** For openers that listen, see `usePickerEvents`. */
    announce<Name extends keyof BusEvents>(name: Name, answer: BusEvents[Name]) {
      EventBus.$emit(name, answer)
      page.back()
    },
  }
}
