/*
 * Colours the status bar where the plugin exists.
 */
import { pluginProxy, quietly } from '@/plugins'

export function setStatusBarColor(color: string): void {
  void quietly(pluginProxy.statusBar?.backgroundColorByHexString(color))
}
