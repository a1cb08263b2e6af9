import { browserEnvPlugins } from '@/browserPlugins'
import { getWatermarkStyle } from '@/commonModule/pictures/watermark'
import { device } from '@/core/device'
import { installPlugins } from '@/plugins'
import { onAfterLogin } from '@/startup/session/afterLogin'

export function joinDevices(): void {
  if (!device.isPhone) installPlugins(browserEnvPlugins)
  onAfterLogin(getWatermarkStyle)
}
