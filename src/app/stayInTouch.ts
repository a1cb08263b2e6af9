import { signedInPlugins } from '@/foundation/browserPlugins/signedIn'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { installPlugins, pluginProxy, quietly } from '@/foundation/plugins'
import { loginOpenIM } from '@/foundation/services/chat/openIM'
import { setJPush } from '@/foundation/services/push/setJPush'
import { watch } from 'vue'

// A payment is also announced while the app is in the background.
void quietly(pluginProxy.backgroundMode?.enable())
if (!device.isPhone) installPlugins(signedInPlugins)

/** After each sign-in: all that reaches the user without her asking. Nothing waits for it. */
export function stayInTouch(): void {
  const user = AppContext.mainUserConfig
  if (!user) return
  setJPush(user)

  // The rights may still be on their way.
  const withRights = () => {
    if (AppContext.mainUserConfig?.userId !== user.userId) return
    if (getUserAccResource('shop')) void loginOpenIM({ action: 'inAndOut' })
  }
  if (AppContext.isSignedIn) withRights()
  else watch(() => AppContext.isSignedIn, withRights, { once: true })
}
