/*
 * Connects the page to its native shell. The plugins are built at once, while the shell is still
 * starting; their calls wait for one shared promise, which also fills in the remaining facts of
 * `device`. If that promise fails, so do the calls, whereas listeners are registered without
 * waiting.
 */
import { device } from '@/foundation/core/device'
import type { Plugins } from '../types'
import { nativeService, type PhoneBridge, type WithService } from './bridge'
import { mediaPlugins } from './media'
import { printerPlugins } from './printer'
import { scannerPlugins } from './scanners'
import { servicePlugins } from './services'
import { systemPlugins } from './system'

const PLATFORM_NAMES = { android: 'Android', ios: 'iOS', harmony: 'HarmonyOS' }

interface ShellFacts {
  model: string
  version: string
  isCashRegister?: boolean
}

async function awaitShell(bridge: PhoneBridge): Promise<void> {
  // Made without `ready`: this call produces that promise and would otherwise wait for itself.
  const app = nativeService(bridge, 'App')
  const { model, version, isCashRegister = false } = await app.call<ShellFacts>('ready')
  // Keeps the major number, so "5.1.1" gives 5, and text without a leading number gives 0.
  device.systemVersion = parseInt(version) || 0
  device.isCashRegister = isCashRegister
  device.description = `${model} ${PLATFORM_NAMES[bridge.platform]} ${version}`
}

/** The plugins of this phone. It also tells `device` what the app runs on. */
export function connectPhone(bridge: PhoneBridge): Partial<Plugins> {
  device.isPhone = true
  device.platform = bridge.platform

  const ready = awaitShell(bridge)
  const app = nativeService(bridge, 'App', ready)
  const withService: WithService = (service, make) =>
    bridge.services.includes(service) ? make(nativeService(bridge, service, ready)) : undefined

  const plugins: Partial<Plugins> = {
    app: {
      ready: () => ready,
      onPause: (hear) => app.on('pause', hear),
      onResume: (hear) => app.on('resume', hear),
      onBackButton: (hear) => app.on('backbutton', hear),
      onOpenUrl: (hear) => app.on('openUrl', hear),
      exitApp: app.action('exitApp'),
    },
    ...systemPlugins(withService),
    ...servicePlugins(withService),
    ...mediaPlugins(withService),
    ...scannerPlugins(withService),
    ...printerPlugins(withService),
  }
  // Absent plugins lose their key as well, because an undefined value spread into `pluginProxy`
  // would overwrite the basic plugin of that name.
  return Object.fromEntries(Object.entries(plugins).filter(([, plugin]) => plugin))
}
