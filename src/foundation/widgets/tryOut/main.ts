/*
 * Starts a small app for trying out the widgets: it registers four screens that load on demand,
 * mounts the screen stack and opens `tryOut`. Failure reporting is set up before the mount, and
 * the screens are registered before one is opened by name.
 */
import 'vant/lib/index.css'
import '@/foundation/platform/theme.css'
import '@/foundation/platform/base.css'
import { createApp } from 'vue'
import { fromHere, goByName, onBackButton, Priority } from '@/foundation/platform'
import { reportAllFailures } from '@/foundation/platform/failures'
import { registerScreens } from '@/foundation/platform/screens'
import ScreenStack from '@/foundation/platform/stack/ScreenStack.vue'

const app = createApp(ScreenStack)
reportAllFailures(app)
registerScreens({
  tryOut: { load: () => import('./TryOut.vue'), isOpen: true },
  tryList: { load: () => import('./TryList.vue'), isOpen: true },
  tryForm: { load: () => import('./TryForm.vue'), isOpen: true },
  tryDetail: { load: () => import('./TryDetail.vue'), isOpen: true },
})
app.mount('#app')
onBackButton(Priority.app, () => fromHere().back())
void goByName('tryOut')
