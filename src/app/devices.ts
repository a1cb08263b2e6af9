import { browserEnvPlugins } from '@/browserPlugins'
import { autoConnect, keepBleScannerConnected } from '@/commonModule/bluetooth/bleScanner'
import { getWatermarkStyle } from '@/commonModule/pictures/watermark'
import { device } from '@/core/device'
import { installPlugins } from '@/plugins'
import { onAfterLogin } from '@/startup/session/afterLogin'

export function joinDevices(): void {
  if (!device.isPhone) installPlugins(browserEnvPlugins)
  keepBleScannerConnected()
  onAfterLogin(getWatermarkStyle)
  onAfterLogin(() => void autoConnect())
}
