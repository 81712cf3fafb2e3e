/**
 * Keeps the browser's history as long as the page stack, so that the browser's back button takes the app's way back.
 * The stack leads; the history only follows. No page or value ever stands in the address.
 */
export function mirrorInHistory(userGoesBack: () => boolean) {
  let wanted = 0
  let actual = 0
  let travelling = false

  function align() {
    if (travelling) return
    for (; actual < wanted; actual++) history.pushState(actual + 1, '')
    if (actual > wanted) {
      travelling = true
      history.go(wanted - actual)
    }
  }

  history.replaceState(0, '')
  addEventListener('popstate', event => {
    const byUser = !travelling && Number(event.state) < wanted
    actual = Number(event.state)
    travelling = false
    if (byUser) userGoesBack()
    align()
  })

  return {
    follow(depth: number) {
      wanted = depth
      align()
    },
  }
}
