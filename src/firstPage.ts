import type { Route } from './framework/views'
import login from './modules/shell/login.vue'

/** The login. Its code travels with the app itself, and it opens before the table of all pages has arrived. */
export const firstPage: Route = {
  path: 'pages/login/login',
  title: '登录',
  bar: '#fff',
  view: () => Promise.resolve({ default: login }),
}
