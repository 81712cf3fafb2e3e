import { computed } from 'vue'
import { idsOf } from '@/designs/records/chosenRecords'
import type { RecordRow } from '@/designs/records/records'
import { openPage, usePage } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { listOf } from '@/service/call'
import type { WholeAssessment } from './assessments'
import { customerRows, type LinkedCustomer, recordRows, storedRecords } from './linkedRows'

/** What an assessment's report can link: "6" customers, "14" the records of one form, anything else nothing. */
export interface LinkSetting {
  strglbdlb?: string
  /** The form's id, by which its records are chosen and opened, and its name. */
  strglbdbh?: string
  bdid?: string
  bdmc?: string
}

/** The rows that a report is about. They are chosen in the pickers for several, which write the whole choice here. */
export function useReportLinks(setting: () => LinkSetting | undefined) {
  const { fields } = usePage({ khlist: [] as LinkedCustomer[], msglist: [] as RecordRow[] })

  function choose(picker: string, rows: unknown[], query: Record<string, unknown>) {
    storage.set('xzmsglist', rows)
    openPage(`/pages/SelectList/${picker}/${picker}`, query)
  }

  const without = <Row>(rows: Row[], place: number) => rows.filter((_, other) => other !== place)

  function customers() {
    const { khlist } = fields
    const ids = khlist.map(({ id }) => id).join()
    return {
      label: '关联的客户信息',
      rows: customerRows(khlist),
      ids,
      add: () => choose('KhxxDSelect', khlist, { selectstrid: ids, strYmlx: 'lhjlhb' }),
      remove: (place: number) => (fields.khlist = without(khlist, place)),
    }
  }

  function records({ strglbdbh: strBdid, bdid, bdmc = '' }: LinkSetting) {
    const { msglist } = fields
    const ids = idsOf(msglist)
    return {
      label: `关联的${bdmc}`,
      rows: recordRows(msglist, { bdid: bdid || strBdid, bdmc }),
      ids,
      add: () => choose('ZnjlDSelect', msglist, { selectstrid: ids, strMkmc: bdmc, strBdid }),
      remove: (place: number) => (fields.msglist = without(msglist, place)),
    }
  }

  return {
    /** Takes over what is stored. */
    begin({ khlist, bdlist }: WholeAssessment) {
      fields.khlist = listOf(khlist)
      fields.msglist = storedRecords(bdlist)
    },

    links: computed(() => {
      const { strglbdlb, ...form } = setting() ?? {}
      if (strglbdlb === '6') return customers()
      if (strglbdlb === '14') return records(form)
      return undefined
    }),
  }
}
