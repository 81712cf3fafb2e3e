import { createApp } from 'vue'
import App from './App.vue'
import './framework/base.css'
import { relaunch } from './framework/pages'
import { launched } from './launch'
// The first page travels with the app itself.
import './modules/shell/login.vue'

launched()
relaunch('/pages/login/login')
createApp(App).mount('#app')
