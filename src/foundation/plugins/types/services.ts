import type { Transfer } from './common'

export interface AnalyticsPlugin {
  init(channel: string): Promise<void>
  onEventWithLabel(eventId: string, label: string): Promise<void>
  onEventWithParameters(eventId: string, parameters: object): Promise<void>
}

export interface PushPlugin {
  init(): Promise<void>
}

export interface AppUpdatePlugin {
  /** An entry of the installed package's meta-data. */
  getMetaData(name: string): Promise<string>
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

export interface OneClickLoginPlugin {
  setDebugMode(isOn: boolean): Promise<void>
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
    media: { type?: 'image'; image?: string }
  }
}

export interface WechatPlugin {
  share(message: WechatMessage): Promise<void>
  openMiniProgram(target: {
    userName: string
    path: string
    miniprogramType: 'release' | 'development'
  }): Promise<void>
  openCustomerServiceChat(target: { corpId?: string; corpUrl: string }): Promise<void>
}
