/*
 * The app as src/main.ts starts it, but at the customer list or at the page in the address. The list's code travels
 * with the app here, as the login page's does there.
 */
import '@/framework/base.css'
import '@/modules/customers/KhxxList.vue'
import { createApp } from 'vue'
import App from '@/App.vue'
import { relaunch } from '@/framework/pages'
import { launched } from '@/launch'

relaunch(location.hash.slice(1) || '/pages/Khxx/KhxxList/KhxxList')
createApp(App).mount('#app')
launched()
