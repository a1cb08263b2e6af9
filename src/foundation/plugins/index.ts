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

/** A device may never answer. After this long the user goes on without it. */
export const DEVICE_PATIENCE_MS = 10_000

/** For a lock that stands for a device's work: it ends with the work, or when the user goes on. */
export async function whilePatient(work: Promise<unknown>): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const patience = new Promise((resolve) => (timer = setTimeout(resolve, DEVICE_PATIENCE_MS)))
  await Promise.race([work, patience]).finally(() => clearTimeout(timer))
}

/** Puts replacements in the devices' place. */
export function installPlugins(plugins: Partial<Plugins>): void {
  Object.assign(pluginProxy, plugins)
}
