import type { HotUpdatePackage, Plugins } from '../types'
import { optional, releaseAll, type WithService } from './bridge'

export const servicePlugins = (withService: WithService): Partial<Plugins> => ({
  analytics: withService('Analytics', ({ action }) => ({
    init: action('init'),
    onEventWithLabel: action('onEventWithLabel'),
    onEventWithParameters: action('onEventWithParameters'),
  })),
  posPayment: withService('PosPayment', ({ action }) => ({
    payAction: action('payAction'),
    payActionForFuyou: action('payActionForFuyou'),
  })),
  push: withService('Push', ({ action }) => ({ init: action('init') })),
  appUpdate: withService('AppUpdate', ({ action }) => ({ getMetaData: action('getMetaData') })),
  hotUpdate: withService('HotUpdate', ({ call, action, on }) => ({
    checkForUpdate: (key) => optional(call<HotUpdatePackage | null>('checkForUpdate', key)),
    notifyApplicationReady: action('notifyApplicationReady'),
    sync(key, { onStatus, onProgress }) {
      const release = releaseAll(on('status', onStatus), on('progress', onProgress))
      return call<void>('sync', key).finally(release)
    },
    restartApplication: action('restartApplication'),
  })),
  oneClickLogin: withService('OneClickLogin', ({ action }) => ({
    setDebugMode: action('setDebugMode'),
  })),
  socialSharing: withService('SocialSharing', ({ action }) => ({
    shareWithOptions: action('shareWithOptions'),
    shareToWeChatTimeLine: action('shareToWeChatTimeLine'),
  })),
  wechat: withService('Wechat', ({ action }) => ({
    share: action('share'),
    openMiniProgram: action('openMiniProgram'),
    openCustomerServiceChat: action('openCustomerServiceChat'),
  })),
})
