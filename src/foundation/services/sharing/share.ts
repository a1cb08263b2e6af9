import { device } from '@/foundation/core/device'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { pluginProxy, PluginError } from '@/foundation/plugins'
import { shareConfig } from './shareConfig'

/** Where a share goes. On Android the apps are opened by their package names. */
export const SOCIALSHARINGTYPE = {
  WeChat: 'com.tencent.mm',
  WeChatToTimeLine: 'timeline',
  QQ: 'com.tencent.mobileqq',
  WeWork: 'com.tencent.wework',
} as const

export interface Share {
  /** Without one the user chooses in the phone's share sheet. */
  target?: (typeof SOCIALSHARINGTYPE)[keyof typeof SOCIALSHARINGTYPE]
  /** Links, data URLs or local addresses. */
  files: string[]
  message?: string
  /** They are documents, not pictures. */
  isFile?: boolean
}

function shareWithMakersName(image: string): Promise<void> | undefined {
  return pluginProxy.wechat?.share({
    scene: 'session',
    message: {
      title: 'Tavrel科技',
      description: '由Tavrel科技提供技术支持',
      thumb: `${ServerConfig.officialWebsite}/m/img/share/logoShare.png`,
      media: { type: 'image', image },
    },
  })
}

function send({ target, files, message, isFile }: Share): Promise<void> | undefined {
  const [first] = files
  if (!first) return undefined
  const isOnePictureToWeChat = target === SOCIALSHARINGTYPE.WeChat && files.length === 1 && !isFile
  if (shareConfig.isWechatShareHasTZInfo && isOnePictureToWeChat) return shareWithMakersName(first)

  const sharing = pluginProxy.socialSharing
  const isToTimeLine = target === SOCIALSHARINGTYPE.WeChatToTimeLine
  if (device.platform === 'android') {
    return isToTimeLine
      ? sharing?.shareToWeChatTimeLine({ files, message })
      : sharing?.shareWithOptions({ files, message, appPackageName: target })
  }
  const takesOnePicture = isToTimeLine && device.platform === 'ios'
  return sharing?.shareWithOptions({ files: takesOnePicture ? [first] : files, message })
}

/** Shares pictures or documents. It throws a `PluginError` when nothing was shared. */
export function socialsharing(share: Share): Promise<void> {
  return send(share) ?? Promise.reject(new PluginError())
}
