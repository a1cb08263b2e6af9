import { basicPlugins } from './basicPlugins'
import { connectPhone } from './phone'
import type { Plugins } from './types'

export { PluginError, pluginCode, pluginMessage, quietly } from './pluginError'
export type * from './types'

/**
 * The one door to the devices. A plugin that this device lacks is absent; a call that fails throws
 * a `PluginError`. What a device answers is outside input.
 */
export const pluginProxy: Plugins = {
  ...basicPlugins,
  ...(window.phoneBridge && connectPhone(window.phoneBridge)),
}

/** Puts replacements in the devices' place. */
export function installPlugins(plugins: Partial<Plugins>): void {
  Object.assign(pluginProxy, plugins)
}
