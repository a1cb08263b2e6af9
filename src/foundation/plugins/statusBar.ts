/*
 * Colours the status bar, and does nothing where the plugin is absent.
 */
import { pluginProxy, quietly } from '.'

export function setStatusBarColor(color: string): void {
  void quietly(pluginProxy.statusBar?.backgroundColorByHexString(color))
}
