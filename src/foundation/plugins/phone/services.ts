/*
 * Connects the app with the phone's services for analytics, payment, push, chat, sharing, login
 * and updates. Most methods forward straight to a native action, so the order in which a service
 * wants its calls, such as `init` first, is left to the caller. Subscriptions return the release
 * from `on`. Only the hot update's `sync` manages listeners of its own, for as long as it runs.
 */
import type { HotUpdatePackage, Plugins } from '../types'
import { optional, releaseAll, type WithService } from './bridge'

/**
 * Each key is the app's name for a plugin, and the string beside it names the native service. The
 * two need not match: `audio` talks to 'Media'. The result is partial because a phone may lack a
 * service, which is why callers reach a plugin with `?.`.
 */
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
  push: withService('Push', ({ call, action, on }) => ({
    init: action('init'),
    setDebugMode: action('setDebugMode'),
    // The native answer may be null, hence `call` inside `optional` rather than a bare `action`.
    getRegistrationID: () => optional(call<string | null>('getRegistrationID')),
    setTags: action('setTags'),
    setAlias: action('setAlias'),
    deleteAlias: action('deleteAlias'),
    setBadge: action('setBadge'),
    // Method and event names differ here: `onReceive` hears 'receiveNotification' and `onOpen`
    // hears 'openNotification'. The event name has to stay as the native side sends it.
    onReceive: (hear) => on('receiveNotification', hear),
    onOpen: (hear) => on('openNotification', hear),
  })),
  chat: withService('Chat', ({ action, on }) => ({
    login: action('login'),
    logout: action('logout'),
    getTotalUnreadMsgCount: action('getTotalUnreadMsgCount'),
    getAllConversationList: action('getAllConversationList'),
    onNewMessage: (hear) => on('newMessage', hear),
    getHistoryMessageList: action('getHistoryMessageList'),
    createTextMessage: action('createTextMessage'),
    sendMessage: action('sendMessage'),
    markConversationAsRead: action('markConversationAsRead'),
    getSelfUserInfo: action('getSelfUserInfo'),
    onConnected: (hear) => on('connected', hear),
  })),
  formerChat: withService('FormerChat', ({ action, on }) => ({
    getConversationList: action('getConversationList'),
    setMessageRead: action('setMessageRead'),
    // The event that `chat` knows as 'newMessage' is 'messageReceived' in this service, so the two
    // plugins cannot share one subscription.
    onMessageReceived: (hear) => on('messageReceived', hear),
  })),
  workWechat: withService('WorkWechat', ({ action }) => ({ shareLink: action('shareLink') })),
  qq: withService('QQ', ({ action }) => ({
    shareToQQ: action('shareToQQ'),
    shareToQzone: action('shareToQzone'),
  })),
  audio: withService('Media', ({ action }) => ({
    create: action('create'),
    play: action('play'),
    release: action('release'),
  })),
  textRecognition: withService('TextRecognition', ({ action }) => ({
    recognize: action('recognize'),
  })),
  backgroundMode: withService('BackgroundMode', ({ action }) => ({ enable: action('enable') })),
  alerts: withService('Alerts', ({ action }) => ({
    beep: action('beep'),
    vibrate: action('vibrate'),
  })),
  appUpdate: withService('AppUpdate', ({ action }) => ({
    getMetaData: action('getMetaData'),
    getAppVersion: action('getAppVersion'),
    getServerVerInfo: action('getServerVerInfo'),
    startUpdate: action('startUpdate'),
  })),
  hotUpdate: withService('HotUpdate', ({ call, action, on }) => ({
    // The package may be missing, since the native answer can be null; callers have to test the
    // result before they use it.
    checkForUpdate: (key) => optional(call<HotUpdatePackage | null>('checkForUpdate', key)),
    notifyApplicationReady: action('notifyApplicationReady'),
    // Status and progress are heard only while this call is pending. Unlike `download`, it does
    // not filter the events, so two syncs at the same time would report to the hooks of both.
    sync(key, { onStatus, onProgress }) {
      // Subscribed before the call, so that a status sent right at the start is heard.
      const release = releaseAll(on('status', onStatus), on('progress', onProgress))
      // Drops both listeners whether the sync succeeds or fails; a failure still reaches the
      // caller afterwards.
      return call<void>('sync', key).finally(release)
    },
    restartApplication: action('restartApplication'),
  })),
  oneClickLogin: withService('OneClickLogin', ({ action }) => ({
    setDebugMode: action('setDebugMode'),
    init: action('init'),
    isInitSuccess: action('isInitSuccess'),
    preLogin: action('preLogin'),
    setAuthPageLook: action('setAuthPageLook'),
    closeAuthPage: action('closeAuthPage'),
    loginAuth: action('loginAuth'),
  })),
  socialSharing: withService('SocialSharing', ({ action }) => ({
    shareWithOptions: action('shareWithOptions'),
    shareToWeChatTimeLine: action('shareToWeChatTimeLine'),
  })),
  wechat: withService('Wechat', ({ action }) => ({
    isInstalled: action('isInstalled'),
    share: action('share'),
    openMiniProgram: action('openMiniProgram'),
    openCustomerServiceChat: action('openCustomerServiceChat'),
  })),
})
