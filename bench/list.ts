/*
 * The app as src/main.ts starts it, but at the customer list, whose code travels with the app here as the login page's
 * does there. An address that names a page opens that one; from it, all others can be opened too.
 */
import '@/framework/base.css'
import '@/modules/customers/KhxxList.vue'
import { createApp } from 'vue'
import App from '@/App.vue'
import { firstPicture } from '@/framework/firstPicture'
import { relaunch } from '@/framework/pages'
import { addPages, allPages } from '@/framework/views'
import { launched } from '@/launch'

const list = 'pages/Khxx/KhxxList/KhxxList'

function begin() {
  relaunch(location.hash.slice(1) || list)
  createApp(App).mount('#app')
}

if (location.hash) allPages().then(begin)
else {
  const view = () => import('@/modules/customers/KhxxList.vue')
  addPages([[list, { path: list, title: '客户', bar: '#fff', view }]])
  begin()
}
firstPicture.then(launched)
