import { onUnmounted } from 'vue'
import { log } from '@/utils/log'

type Handler<Payload> = (payload: Payload) => void

/**
 * Carries results between the pages that are open at the same time.
 * A page registers its handler when it loads and removes it when it unloads; nothing is kept for later.
 */
export class EventChannel<Events> {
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

/** What hears the events of a channel as long as the calling component lives. */
export const listenerOf =
  <Events>(channel: EventChannel<Events>) =>
  <Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>) => {
    channel.$on(name, handler)
    onUnmounted(() => channel.$off(name, handler))
  }
