import type { Component } from 'vue'
import { type Route, routes } from '@/routes'

const loaded = new Map<Route, Component>()

/** The page's component: at once when its code is here, else when it has arrived. */
export function loadView(route: Route): Component | Promise<Component> {
  return (
    loaded.get(route) ??
    route.view!().then(module => {
      loaded.set(route, module.default)
      return module.default
    })
  )
}

/** Fetches the code of pages that are likely to be opened next, once the phone has nothing better to do. */
export function fetchAhead(...paths: string[]) {
  const whenIdle = window.requestIdleCallback ?? setTimeout
  whenIdle(async () => {
    for (const path of paths) {
      const route = routes.get(path.replace(/^\//, ''))
      // Offline, the page itself will say so when it is opened.
      if (route?.view) await Promise.resolve(loadView(route)).catch(() => {})
    }
  })
}
