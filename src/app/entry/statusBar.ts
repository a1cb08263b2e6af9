/*
 * Sets the status bar's colour, making no plugin call where that plugin is absent.
 */
import { pluginProxy, quietly } from '@/foundation/plugins'

export function setStatusBarColor(color: string): void {
  void quietly(pluginProxy.statusBar?.backgroundColorByHexString(color))
}
