import './framework/base.css'
// The first page travels with the app itself.
import './modules/shell/login.vue'
import { createApp } from 'vue'
import App from './App.vue'
import { reopenPages } from './development'
import { relaunch } from './framework/pages'
import { launched } from './launch'

// The app begins with the login. Share cards lead to a page of their own, which needs none: #/pages/fxpage/fxpage?…
const shared = /^#(\/pages\/(?:fxpage|hqtxl)\/.*)/s.exec(location.hash)?.[1]
if (shared || !import.meta.env.DEV || !reopenPages()) relaunch(shared ?? '/pages/login/login')
createApp(App).mount('#app')
launched()
