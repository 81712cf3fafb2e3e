import type { Route } from './framework/views'

/** The login. It travels with the app itself and opens before the table of all pages has arrived. */
export const firstPage: Route = {
  path: 'pages/login/login',
  title: '登录',
  bar: '#fff',
  view: () => import('./modules/shell/login.vue'),
}
