import { onUnmounted } from 'vue'
import { log } from '@/utils/log'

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

type Handler<Payload> = (payload: Payload) => void

/**
 * Carries results between the pages that are open at the same time.
 * A page registers its handler when it loads and removes it when it unloads; nothing is kept for later.
 */
class EventChannel<Events> {
  private handlers: { [Name in keyof Events]?: Handler<Events[Name]>[] } = {}

  $on<Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>) {
    this.handlers[name] = [...(this.handlers[name] ?? []), handler]
  }

  /** Calls the handlers in the order of their registration. One that fails doesn't keep the others from theirs. */
  $emit<Name extends keyof Events>(name: Name, payload: Events[Name]) {
    // $on and $off replace the list, so a change made by a handler counts from the next event on.
    for (const handler of this.handlers[name] ?? []) {
      try {
        handler(payload)
      } catch (error) {
        log('error', `A handler of ${String(name)} failed`, error)
      }
    }
  }

  /** Removes the handler, or all handlers of the event when none is given. */
  $off<Name extends keyof Events>(name: Name, handler?: Handler<Events[Name]>) {
    this.handlers[name] = handler && this.handlers[name]?.filter(other => other !== handler)
  }
}

export const EventBus = new EventChannel<BusEvents>()

/** The framework's own channel, on which employees and roles are picked for a mail. */
export const pageEvents = new EventChannel<PageEvents>()

const listenerOf =
  <Events>(channel: EventChannel<Events>) =>
  <Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>) => {
    channel.$on(name, handler)
    onUnmounted(() => channel.$off(name, handler))
  }

/** Hear an event as long as the calling component lives. */
export const useBusEvent = listenerOf(EventBus)
export const usePageEvent = listenerOf(pageEvents)
