import { ref, shallowReactive, watch } from 'vue'
import { useConfigurableForm } from '@/designs/configured-form/configurableForm'
import type { FormRow } from '@/designs/configured-form/formRows'
import { type InputKinds, inputKinds, noPlaces, type Places } from '@/designs/configured-form/inputKinds'
import { usePage } from '@/framework/pages'

/** What can be typed as well as chosen, and where the pickers look for it. */
const typedPlaces: Record<string, keyof Places> = {
  栋座选择: 'strDzmc',
  单元选择: 'strDymc',
  房号选择: 'strFh',
}

export const typedPlaceOf = ({ txfs }: FormRow) => typedPlaces[txfs]

type Options = Omit<Parameters<typeof useConfigurableForm>[0], 'strYmlx'>

/** What the forms of new and of stored records have in common; `RecordFormRows` draws it. */
export function useRecordForm({ kinds = inputKinds, entered, ...options }: Options) {
  const { query, fields: places } = usePage({ ...noPlaces })
  const { strBdid = '', strBdmc = '', strJlid = '' } = query
  /** Building, unit and room are typed. */
  const byHand = ref(false)
  const shownKinds = shallowReactive<InputKinds>({ ...kinds })
  /** What was typed counts as chosen, but what was chosen isn't there to be typed over. */
  const typed = new Map<FormRow, string>()
  watch(byHand, isTyped => {
    for (const kind of Object.keys(typedPlaces))
      shownKinds[kind] = isTyped ? { by: 'line', keyboard: 'text' } : kinds[kind]
    for (const row of form.fields.value?.flat() ?? []) {
      const place = typedPlaceOf(row)
      if (!place) continue
      if (isTyped) {
        places[place] = row.khvalue
        if (row.khvalue !== (typed.get(row) ?? row.settings.value)) row.khvalue = ''
      } else {
        typed.set(row, row.khvalue)
        row.khvalue = places[place]
      }
    }
  })

  const form = useConfigurableForm({
    strYmlx: 'znjladd',
    ...options,
    kinds: shownKinds,
    // A record is no duplicate of itself.
    duplicates: { strYmlx: 'znjladdCc', mkmc: strBdmc, bdid: strBdid, strBdbh: strJlid },
    entered(row) {
      // Another estate empties the places in it, but what was typed there still stands.
      for (const one of byHand.value ? (form.fields.value?.flat() ?? []) : []) {
        const place = typedPlaceOf(one)
        if (place && (one === row || one.khvalue)) places[place] = one.khvalue
      }
      entered?.(row)
    },
  })

  return { ...form, byHand }
}

export type RecordForm = ReturnType<typeof useRecordForm>
