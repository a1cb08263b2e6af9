import 'vant/lib/index.css'
import '@/platform/theme.css'
import '@/platform/base.css'
import { createApp } from 'vue'
import { AppContext } from '@/core/appContext'
import { back, onBackButton, Priority, restart } from '@/platform'
import { connectAddressBar } from '@/platform/addressBar'
import { reportAllFailures } from '@/platform/failures'
import { registerScreens } from '@/platform/screens'
import ScreenStack from '@/platform/ScreenStack.vue'
import type { ShellEnvironment } from '@/startup/shell/shell'
import { offerAutomation } from './automation'
import { allScreens } from './screens'

export async function mountMainApp(host: Element, shell?: ShellEnvironment): Promise<void> {
  Object.assign(AppContext, shell)
  const app = createApp(ScreenStack)
  reportAllFailures(app)
  registerScreens(allScreens)
  connectAddressBar()
  offerAutomation()
  app.mount(host)

  onBackButton(Priority.app, back)
  await restart('eventmenu.commonIFrame', { title: 'Corvio', currentUrl: '' })
}
