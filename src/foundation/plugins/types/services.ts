import type { Release, Transfer } from './common'

export interface AnalyticsPlugin {
  init(channel: string): Promise<void>
  onEventWithLabel(eventId: string, label: string): Promise<void>
  onEventWithParameters(eventId: string, parameters: object): Promise<void>
}

/** The sender's own fields stand beside these on iOS, and in `extras` on Android. */
export interface PushNotification {
  messageId?: string
  title?: string
  alert?: string
  extras?: Record<string, unknown>
  [field: string]: unknown
}

export interface PushPlugin {
  init(): Promise<void>
  setDebugMode(isOn: boolean): Promise<void>
  getRegistrationID(): Promise<string | undefined>
  setTags(request: { sequence: number; tags: string[] }): Promise<void>
  setAlias(request: { sequence: number; alias: string }): Promise<void>
  deleteAlias(request: { sequence: number }): Promise<void>
  /** The number on the app's icon, and on iOS the service's own count too. */
  setBadge(count: number): Promise<void>
  /** One arrived while the app runs. */
  onReceive(hear: (notification: PushNotification) => unknown): Release
  /** The user tapped one. The shell holds the one that started the app until somebody listens. */
  onOpen(hear: (notification: PushNotification) => unknown): Release
}

/** The service through which the micro-shop's customers write. `data` of a text is JSON. */
export interface ChatHistory {
  userID: string
  /** Empty for the newest messages. */
  startClientMsgID: string
  count: number
}

export interface ChatSending {
  /** The created message, as JSON text. */
  message: string
  recvID: string
  /** Empty for a message to one person. */
  groupID: string
  /** What the receiver's phone shows while she is away. */
  offlinePushInfo: object
}

/** The older chat service. Its conversations are read and answered elsewhere. */
export interface FormerChatPlugin {
  getConversationList(): Promise<unknown[]>
  setMessageRead(conversation: { conversationID: string }): Promise<void>
  onMessageReceived(hear: (event: { data: unknown[] }) => unknown): Release
}

export interface ChatPlugin {
  login(account: { userID: string; token: string; url: string; platformID: number }): Promise<void>
  logout(): Promise<void>
  getTotalUnreadMsgCount(): Promise<{ data: number }>
  getAllConversationList(): Promise<{ data: string }>
  /** The messages before that one, or the newest: a JSON list, oldest first. */
  getHistoryMessageList(asked: ChatHistory): Promise<{ data: string }>
  createTextMessage(text: string): Promise<{ data: string }>
  sendMessage(sending: ChatSending): Promise<{ data: string }>
  markConversationAsRead(peer: { userID: string }): Promise<void>
  getSelfUserInfo(): Promise<{ data: string }>
  onNewMessage(hear: (event: { data: string }) => unknown): Release
  onConnected(hear: () => unknown): Release
}

/** A link that opens a page of a mini program. */
export type WorkWechatCard = Record<
  'title' | 'desc' | 'link' | 'userName' | 'authorizerAppid' | 'path',
  string
>

/** Only the shell inside WeChat Work has it. */
export interface WorkWechatPlugin {
  shareLink(card: WorkWechatCard): Promise<void>
}

interface QqLink {
  url: string
  title: string
  description: string
}

export interface QqPlugin {
  shareToQQ(message: QqLink & { imageUrl: string; appName: string }): Promise<void>
  shareToQzone(message: QqLink & { imageUrl: string[] }): Promise<void>
}

export interface AppUpdatePlugin {
  /** An entry of the installed package's meta-data. */
  getMetaData(name: string): Promise<string>
  getAppVersion(): Promise<string>
  /** Android answers the list at that address, newest first; iOS the store's newer release. */
  getServerVerInfo(address: string): Promise<unknown>
  /** Downloads and installs the newest package. The system checks its signature. */
  startUpdate(): Promise<void>
}

export type HotUpdateStatus =
  | 'UP_TO_DATE'
  | 'UPDATE_INSTALLED'
  | 'UPDATE_IGNORED'
  | 'ERROR'
  | 'CHECKING_FOR_UPDATE'
  | 'AWAITING_USER_ACTION'
  | 'DOWNLOADING_PACKAGE'
  | 'INSTALLING_UPDATE'

export interface HotUpdatePackage {
  description?: string
  isMandatory?: boolean
}

/** Without a deployment key the build's own is used. The native side verifies each package. */
export interface HotUpdatePlugin {
  checkForUpdate(deploymentKey?: string): Promise<HotUpdatePackage | undefined>
  notifyApplicationReady(): Promise<void>
  /** Downloads and installs, and settles when there is nothing more to report. */
  sync(
    deploymentKey: string | undefined,
    hear: { onStatus(status: HotUpdateStatus): void; onProgress(transfer: Transfer): void },
  ): Promise<void>
  restartApplication(): Promise<void>
}

/** The carrier vouches for the number of the SIM card. Its answers are JSON texts. */
export interface OneClickLoginPlugin {
  setDebugMode(isOn: boolean): Promise<void>
  init(): Promise<string>
  isInitSuccess(): Promise<string>
  preLogin(timeoutMs: number): Promise<string>
  /** Android takes a record, iOS its JSON text. */
  setAuthPageLook(look: object | string): Promise<void>
  closeAuthPage(): Promise<void>
  /** Opens the authorisation page. */
  loginAuth(closesByItself: boolean): Promise<string>
}

export interface ShareOptions {
  /** Links, data URLs or local addresses. */
  files: string[]
  message?: string
  /** On Android, the app to open in place of the share sheet. */
  appPackageName?: string
}

export interface SocialSharingPlugin {
  shareWithOptions(options: ShareOptions): Promise<void>
  shareToWeChatTimeLine(options: ShareOptions): Promise<void>
}

export interface WechatMessage {
  scene: 'session' | 'timeline'
  text?: string
  message?: {
    title?: string
    description?: string
    thumb?: string
    media: {
      type?: 'image' | 'webpage' | 'miniProgram'
      image?: string
      webpageUrl?: string
      userName?: string
      path?: string
      hdImageData?: string
      withShareTicket?: boolean
      miniprogramType?: 'release' | 'development'
    }
  }
}

export interface WechatPlugin {
  isInstalled(): Promise<boolean>
  share(message: WechatMessage): Promise<void>
  openMiniProgram(target: {
    userName: string
    path: string
    miniprogramType: 'release' | 'development'
  }): Promise<void>
  openCustomerServiceChat(target: { corpId?: string; corpUrl: string }): Promise<void>
}
