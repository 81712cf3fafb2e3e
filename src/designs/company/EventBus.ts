import { EventChannel, listenerOf } from '@/framework/EventChannel'

/** What pickers and edit pages tell the pages below them. */
export interface BusEvents {
  /** An option was chosen for row `preid` of the form that `strYmlx` and `listlx` name. */
  optionSelected: { strYmlx: string; listlx: string; preid: string; strName: string }

  /** A region was chosen. `strLx`: 1 province, 2 city, 3 district, 4 area; `str…Y`: the levels chosen before. */
  areaSelected: { strLx: string; strName: string; strSfY: string; strCsY: string; strQxY: string }

  /** A customer was chosen: its number, id and name. */
  customerSelected: {
    strYmlx: string
    khbh: string
    strKhid: string
    khmc: string
    preid: string
    listlx: string
  }

  customerUpdated: { refresh: true }

  customerStatusUpdated: { refresh: true; kyid: string; newStatus: string }

  /**
   * A follow-up or a reminder is new or was changed: the tab that its form was opened from, and of a changed follow-up
   * its channel and text.
   */
  refreshGjData: { onloadsx: 1; currentTab: string; gjfs: string; gjnr: string }
}

interface PageEvents {
  /** The chosen employee, or the joined names of chosen roles; each picker fills the fields that it has. */
  ygSelected: {
    strJsbmbh: string
    strJsYgbh: string
    strJsbmmc: string
    strJsYgmc: string
    strJsYgdh?: string
    onloadsx?: 1
  }
}

export const EventBus = new EventChannel<BusEvents>()

/** A channel of its own, on which employees and roles are picked for a mail. */
export const pageEvents = new EventChannel<PageEvents>()

/** Hear an event as long as the calling component lives. */
export const useBusEvent = listenerOf(EventBus)
export const usePageEvent = listenerOf(pageEvents)
