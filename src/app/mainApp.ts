import 'vant/lib/index.css'
import '@/foundation/platform/theme.css'
import '@/foundation/platform/base.css'
import { createApp, h } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { connectAddressBar } from '@/foundation/platform/addressBar'
import { reportAllFailures } from '@/foundation/platform/failures'
import { tabBarKey } from '@/foundation/platform/stack/pageSlots'
import { registerRooms, type Room } from '@/foundation/platform/rooms'
import ScreenStack from '@/foundation/platform/stack/ScreenStack.vue'
import type { ShellEnvironment } from './shell/shell'
import { runApp } from './entry/runApp'
import StartScreen from './entry/StartScreen.vue'
import { offerAutomation } from './automation'
import { joinDevices } from './devices'
import TabBar from './tabs/TabBar.vue'

const rooms = import.meta.glob<Room>('/src/*/*/room.ts', { eager: true, import: 'default' })

export async function mountMainApp(host: Element, shell?: ShellEnvironment): Promise<void> {
  Object.assign(AppContext, shell)
  const app = createApp(() => h(ScreenStack, () => h(StartScreen)))
  reportAllFailures(app)
  app.provide(tabBarKey, TabBar)
  registerRooms(Object.values(rooms))
  connectAddressBar()
  offerAutomation()
  app.mount(host)

  joinDevices()
  await runApp()
}
