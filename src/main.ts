import './framework/base.css'
import { createApp } from 'vue'
import App from './App.vue'
import { nameOpenFile, reopenPages } from './development'
import { firstPage } from './firstPage'
import { firstPicture } from './framework/firstPicture'
import { relaunch } from './framework/pages'
import { addPages, allPages } from './framework/views'
import { launched } from './launch'

// The app begins with the login. What is shared leads to pages that need none: #/pages/fxpage/fxpage?…
const sharedPage = () => /^#(\/[^?]*\/(?:fxpage|hqtxl|ZnjlDetailFx|ZnjlZtfx)\b.*)/s.exec(location.hash)?.[1]
const shared = sharedPage()
// A browser loads nothing anew when another such link is opened in the same window.
addEventListener('hashchange', () => sharedPage() && location.reload())

addPages([firstPage])

function begin() {
  if (import.meta.env.DEV) nameOpenFile()
  if (shared || !import.meta.env.DEV || !reopenPages()) relaunch(firstPage.path)
  if (shared) relaunch(shared)
  createApp(App).mount('#app')
}

if (shared || import.meta.env.DEV) allPages().then(begin, begin)
else begin()
firstPicture.then(launched)
