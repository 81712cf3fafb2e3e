/*
 * The app as src/main.ts starts it, but at the customer list, whose code travels with the app here as the login page's
 * does there.
 */
import '@/framework/base.css'
import { createApp } from 'vue'
import App from '@/App.vue'
import { firstPicture } from '@/framework/firstPicture'
import { relaunch } from '@/framework/pages'
import { addPages } from '@/framework/views'
import { launched } from '@/launch'
import KhxxList from '@/modules/customers/KhxxList.vue'

const view = () => Promise.resolve({ default: KhxxList })
const path = 'pages/Khxx/KhxxList/KhxxList'

addPages([{ path, title: '客户', bar: '#fff', view }])
relaunch(path)
createApp(App).mount('#app')
firstPicture.then(launched)
