/*
 * The app as src/main.ts starts it, but at the customer list or at the page in the address. The list's code travels
 * with the app here, as the login page's does there.
 */
import { createApp } from 'vue'
import App from '@/App.vue'
import '@/framework/base.css'
import { relaunch } from '@/framework/pages'
import { launched } from '@/launch'
import '@/modules/customers/KhxxList.vue'

relaunch(location.hash.slice(1) || '/pages/Khxx/KhxxList/KhxxList')
createApp(App).mount('#app')
launched()
