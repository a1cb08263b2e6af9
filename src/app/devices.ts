/*
 * Joins the app to its devices: outside a phone it installs browser plugins first, then on every
 * platform it sets up the Bluetooth scanner and hands over the work that waits for a sign-in.
 */
import { browserEnvPlugins } from '@/foundation/browserPlugins'
import { joinBrowserHandheld } from '@/foundation/browserPlugins/browserHandheld'
import { joinBrowserTerminal } from '@/foundation/browserPlugins/pos/browserTerminal'
import { autoConnect, keepBleScannerConnected } from '@/foundation/services/bluetooth/bleScanner'
import { getWatermarkStyle } from '@/foundation/services/pictures/watermark'
import { device } from '@/foundation/core/device'
import { installPlugins } from '@/foundation/plugins'
import { onAfterLogin } from '@/foundation/session/afterLogin'

export function joinDevices(): void {
  if (!device.isPhone) {
    installPlugins(browserEnvPlugins)
    joinBrowserTerminal()
    joinBrowserHandheld()
  }
  keepBleScannerConnected()
  onAfterLogin(getWatermarkStyle)
  onAfterLogin(() => void autoConnect())
  // Imported inside the callback, so the module is not loaded before a sign-in.
  onAfterLogin(async () => (await import('./stayInTouch')).stayInTouch())
}
