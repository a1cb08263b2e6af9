import 'vant/lib/index.css'
import '@/platform/theme.css'
import '@/platform/base.css'
import { createApp, h } from 'vue'
import { AppContext } from '@/core/appContext'
import { connectAddressBar } from '@/platform/addressBar'
import { reportAllFailures } from '@/platform/failures'
import { registerScreens } from '@/platform/screens'
import ScreenStack from '@/platform/ScreenStack.vue'
import type { ShellEnvironment } from '@/startup/shell/shell'
import { runApp } from '@/startup/session/runApp'
import StartScreen from '@/startup/StartScreen.vue'
import { offerAutomation } from './automation'
import { joinDevices } from './devices'
import { joinAreas } from './joinAreas'
import { allScreens } from './screens'

export async function mountMainApp(host: Element, shell?: ShellEnvironment): Promise<void> {
  Object.assign(AppContext, shell)
  const app = createApp(() => h(ScreenStack, () => h(StartScreen)))
  reportAllFailures(app)
  registerScreens(allScreens)
  connectAddressBar()
  offerAutomation()
  app.mount(host)

  joinDevices()
  joinAreas()
  await runApp()
}
