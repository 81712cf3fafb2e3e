import type { Component } from 'vue'
import { idle } from './firstPicture'

/** A page that the app can open, with the bar that it has until it changes it itself. */
export interface Route {
  /** Address of the page, without the leading slash: 'pages/Khxx/KhxxList/KhxxList'. */
  path: string
  title: string
  bar: string
  /** White text on the bar. */
  white?: true
  /** The bar has no arrow back. */
  noWayBack?: true
  /** A menu button at the right end of the bar. */
  menuButton?: true
  view: () => Promise<{ default: Component }>
}

const known = new Map<string, Route>()

/** The page at a path, without the leading slash. */
export const routeAt = (path: string) => known.get(path)

export function addPages(pages: Route[]): ReadonlyMap<string, Route> {
  for (const page of pages) known.set(page.path, page)
  return known
}

/** Until this has ended well, only the first page can be opened. The table of the others would hold it up. */
export const allPages = () => import('@/routes')

const loaded = new Map<Route, Component>()

/** The page's component: at once when its code is here, else when it has arrived. */
export function loadView(route: Route): Component | Promise<Component> {
  return (
    loaded.get(route) ??
    route.view().then(module => {
      loaded.set(route, module.default)
      return module.default
    })
  )
}

/** Fetches the code of pages that are likely to be opened next, once the phone has nothing better to do. */
export async function fetchAhead(...paths: string[]) {
  await idle()
  await allPages().catch(() => {})
  for (const path of paths) {
    const route = routeAt(path.replace(/^\//, ''))
    // Offline, the page itself will say so when it is opened.
    if (route) await Promise.resolve(loadView(route)).catch(() => {})
  }
}
