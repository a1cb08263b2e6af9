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

/** For what waits for a device, such as a lock. It answers nothing where the user goes on before the work ends. */
export function whilePatient<Result>(work: Promise<Result>): Promise<Result | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const patience = new Promise<undefined>((resolve) => {
    timer = setTimeout(() => resolve(undefined), DEVICE_PATIENCE_MS)
  })
  return Promise.race([work, patience]).finally(() => clearTimeout(timer))
}

/** Puts replacements in the devices' place. */
export function installPlugins(plugins: Partial<Plugins>): void {
  Object.assign(pluginProxy, plugins)
}
