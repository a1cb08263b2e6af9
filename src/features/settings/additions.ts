import type { Report } from './feedback/types'
import type { AboutEntry } from './help/types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.comStoreList': object
    'eventmenu.comStoreDetailEdit': { id: number }
    'eventmenu.userManList': { storeId?: number; storeName?: string | null }
    /** Without `userId`, a member is added. */
    'eventmenu.userManEdit': { userId?: number }
    'eventmenu.pubroleList': object
    'eventmenu.pubroleEdit': { id?: number }
    'eventmenu.companyConfig': {
      pageType?: 'company' | 'config'
      openPage?: 'watermark' | 'onlinePayment'
    }
    /** A new owner stays here until she has saved her industry. */
    'eventmenu.industryInformation': { isFromRegister?: boolean; comName?: string }
    /** With the names of a section and of one of its groups, that group opens at once. */
    'eventmenu.industryFunConfig': { cfgParentName?: string; cfgModalName?: string }
    'eventmenu.noticeSettingList': object
    /** `type` 1 is a notice to the staff, 2 one that asks to follow clients up. */
    'eventmenu.noticeSettingDetail': { type: 1 | 2; noticeType: number }

    'eventmenu.mineTab': object
    'eventmenu.myAccount': object
    'eventmenu.accountDetail': object
    'eventmenu.passwordModify': object
    'eventmenu.showqrCode': { contactImg?: string }
    'eventmenu.logOffAccount': object
    'eventmenu.accountMain': object
    'eventmenu.exclusiveConsultant': object
    'eventmenu.privacyPolicy': object
    'eventmenu.about': object
    'eventmenu.messageCenter': object
    'eventmenu.accountMessageMain': object
    'eventmenu.accountMessage': { msgTypeId: number; msgTypeName: string }
    'eventmenu.bulletinList': object
    'eventmenu.bulletinEdit': { id?: number }
    /** The report to start with. */
    'eventmenu.feedback': Partial<Report>
    'eventmenu.feedbackList': object
    'eventmenu.personSetting': object
    'eventmenu.storageSpace': object
    'eventmenu.resetSystem': object
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A member of staff was added, changed or deleted. */
    staff: undefined
    /** A role was added, changed or deleted. */
    roles: undefined
    ownAccount: undefined
    messages: undefined
    bulletins: undefined
  }
}

declare module '@/foundation/core/lruPersistCache' {
  interface PersistCacheValues {
    /** The signed-in user's own QR code, as it was last saved. */
    myQrCodeUrl: string
  }
}

declare module '@/foundation/core/serverConfig' {
  interface BusinessConfig {
    defaultPackageUsed?: number
  }
  interface CommonConfig {
    aboutConfig?: Record<string, AboutEntry>
  }
}
