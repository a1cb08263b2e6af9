/*
 * Starts an app of its own around four try-out screens, which are marked open and loaded through
 * dynamic imports. The screens are registered before the mount, and the first navigation comes
 * last, once the stack is there to show it.
 */
import 'vant/lib/index.css'
import '@/platform/theme.css'
import '@/platform/base.css'
import { createApp } from 'vue'
import { back, goByName, onBackButton, Priority } from '@/platform'
import { reportAllFailures } from '@/platform/failures'
import { registerScreens } from '@/platform/screens'
import ScreenStack from '@/platform/ScreenStack.vue'

const app = createApp(ScreenStack)
reportAllFailures(app)
registerScreens({
  tryOut: { load: () => import('./TryOut.vue'), isOpen: true },
  tryList: { load: () => import('./TryList.vue'), isOpen: true },
  tryForm: { load: () => import('./TryForm.vue'), isOpen: true },
  tryDetail: { load: () => import('./TryDetail.vue'), isOpen: true },
})
app.mount('#app')
onBackButton(Priority.app, back)
void goByName('tryOut')
