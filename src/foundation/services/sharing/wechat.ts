import { device } from '@/foundation/core/device'
import { isDevelopment } from '@/foundation/core/serverConfig'
import { showAlert, showConfirm, toastShow } from '@/foundation/platform'
import {
  pluginMessage,
  pluginProxy,
  PluginError,
  quietly,
  type WorkWechatCard,
} from '@/foundation/plugins'
import { checkPermission } from '../permissions'
import { SOCIALSHARINGTYPE } from './share'

/** Sends a text to a friend or to the moments. It throws a `PluginError` when nothing was sent. */
export async function wechatShare(text: string, { toMoments = false } = {}): Promise<void> {
  const { wechat } = pluginProxy
  if (!wechat) throw new PluginError('未找到微信相关插件')
  if (!(await checkPermission('SOCIAL_SHARING_TO_WE_CHAT_TIME_LINE'))) throw new PluginError()
  // Android's plugin wants a media record even for a text.
  const media = device.platform === 'android' ? { message: { media: {} } } : {}
  await wechat.share({ text, scene: toMoments ? 'timeline' : 'session', ...media })
}

/** It throws a `PluginError` when nothing was sent. */
export async function shareWorkWeiXinLink(card: WorkWechatCard): Promise<void> {
  if (!pluginProxy.workWechat) throw new PluginError()
  await pluginProxy.workWechat.shareLink(card)
}

/** Answers whether it was opened. */
export async function handleOpenMiniProgram(target: { userName?: string; path?: string }) {
  const { userName, path = '' } = target
  if (!userName) return false
  const miniprogramType = isDevelopment() ? 'development' : 'release'
  const opening = pluginProxy.wechat?.openMiniProgram({ userName, path, miniprogramType })
  return (await quietly(opening?.then(() => true))) ?? false
}

/** Answers whether something can be sent to WeChat. When it cannot, the user has been told. */
export async function isWechatInstalled(): Promise<boolean> {
  try {
    if (await pluginProxy.wechat?.isInstalled()) return true
    await showAlert('微信应用未安装')
  } catch (error) {
    await showAlert(`Failed: ${pluginMessage(error)}`)
  }
  return false
}

/** Answers whether WeChat was opened. When it was not, the user has been told. */
export async function openWechat(): Promise<boolean> {
  const launcher = pluginProxy.appLauncher
  if (!launcher) {
    toastShow('打开微信失败，当前版本不支持打开微信，请升级版本后重试！')
    return false
  }
  try {
    await launcher.start(device.platform === 'ios' ? 'wechat://' : SOCIALSHARINGTYPE.WeChat)
    return true
  } catch {
    toastShow('打开微信失败，请重试！')
    return false
  }
}

async function openCustomer(service: { corpId?: string; corpUrl: string }): Promise<void> {
  await quietly(pluginProxy.wechat?.openCustomerServiceChat(service))
}

/** Opens the maker's customer service in WeChat, or says why it cannot. */
export async function openWorkWeChatCustomer(service: { corpId?: string; corpUrl?: string }) {
  const { corpId, corpUrl } = service
  if (!device.isPhone || !pluginProxy.wechat) {
    return toastShow('当前环境不支持调起微信客服，可能是因为在网页等环境中，请在APP打开！')
  }
  if (!corpUrl) return toastShow('客服参数错误，请通过Tavrel官网联系我们！')
  const mayLeave =
    device.platform === 'ios' ||
    (await showConfirm('确认离开当前APP,打开微信？', { buttons: ['取消', '确认'] }))
  if (mayLeave) await openCustomer({ corpId, corpUrl })
}
