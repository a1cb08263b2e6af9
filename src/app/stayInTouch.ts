import { watch } from 'vue'
import { signedInPlugins } from '@/foundation/browserPlugins/signedIn'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { installPlugins, pluginProxy, quietly } from '@/foundation/plugins'
import { loginOpenIM } from '@/foundation/services/chat/openIM'
import { onShake } from '@/foundation/services/help/shake'
import { setJPush } from '@/foundation/services/push/setJPush'
import { getWechatShareConfig } from '@/foundation/services/sharing/shareConfig'
import { getBrdOrderStatus } from '@/foundation/services/shopOrders/pendingOrders'
import { consentAfterSignIn } from './entry/consent/consent'

// A payment is also announced while the app is in the background.
void quietly(pluginProxy.backgroundMode?.enable())
if (!device.isPhone) installPlugins(signedInPlugins)
onShake(async () => (await import('@/foundation/services/help/showHelpModal')).showHelpModal())

/** After each sign-in: all that reaches the user without her asking. Nothing waits for it. */
export function stayInTouch(): void {
  const user = AppContext.mainUserConfig
  if (!user) return
  if (consentAfterSignIn()) setJPush(user)
  void getWechatShareConfig(user.cid)

  // The rights may still be on their way.
  const withRights = () => {
    if (AppContext.mainUserConfig?.userId !== user.userId) return
    if (getUserAccResource('shop')) void loginOpenIM({ action: 'inAndOut' })
    void getBrdOrderStatus()
  }
  if (AppContext.isSignedIn) withRights()
  else watch(() => AppContext.isSignedIn, withRights, { once: true })
}
