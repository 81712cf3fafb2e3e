import { computed, reactive, ref, shallowRef } from 'vue'
import type { Option } from '@/designs/company/valueLists'
import { useLoading } from '@/designs/page/loading'
import { openPage, usePage } from '@/framework/pages'
import { storage } from '@/phone/storage'
import type { Reply } from '@/service/call'
import type { RecordRow } from './records'

/** The ids of records as requests name several. */
export const idsOf = (rows: readonly RecordRow[]) => rows.map(({ id, jlid }) => jlid || id).join()

/**
 * The records that a form is about. They are chosen in the picker for several, of one of the company's forms after
 * another; `ask` names those on offer. `ChosenRecords.vue` draws it.
 */
export function useChosenRecords(ask: () => Promise<Reply<Option[]>>) {
  // The picker writes the whole choice here.
  const { fields } = usePage({ msglist: [] as RecordRow[] })
  const forms = shallowRef<Option[]>([])
  const formAt = (place: string) => forms.value[Number.parseInt(place)]
  const nameOf = (place: string) => formAt(place)?.label ?? ''
  const place = ref('')
  const form = computed(() => nameOf(place.value))
  const bdid = computed(() => formAt(place.value)?.value)
  const kinds = useLoading(async () => {
    const reply = await ask()
    forms.value = reply.value ?? []
    return { ...reply, value: reply.value && Object.keys(reply.value) }
  })

  return reactive({
    /** The places of the forms on offer, since two may have the same name; and the one that is chosen. */
    kinds,
    place,
    nameOf,
    /** The name of the form that "添加" offers the records of. */
    form,
    /** Its id; empty for a kind that has no records. */
    bdid,
    rows: computed(() => fields.msglist),
    ids: computed(() => idsOf(fields.msglist)),

    /** Adds forms to those on offer. */
    offer(more: Option[]) {
      forms.value = [...forms.value, ...more]
      kinds.value = Object.keys(forms.value)
    },

    add() {
      storage.set('xzmsglist', fields.msglist)
      openPage('/pages/SelectList/ZnjlDSelect/ZnjlDSelect', {
        selectstrid: idsOf(fields.msglist),
        strMkmc: form.value,
        strBdid: bdid.value,
      })
    },

    clear() {
      fields.msglist = []
    },

    remove(row: RecordRow) {
      fields.msglist = fields.msglist.filter(other => other !== row)
    },
  })
}
export type ChosenRecords = ReturnType<typeof useChosenRecords>
