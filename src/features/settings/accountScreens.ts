import type { Screens } from '@/foundation/platform'
import type { Report } from './feedback/types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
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
    ownAccount: undefined
    messages: undefined
    bulletins: undefined
  }
}

/** The account tab and what lies behind it, apart from the company's administration. */
export const accountScreens = {
  'eventmenu.mineTab': { load: () => import('./mineTab/MineTab.vue') },
  'eventmenu.myAccount': { load: () => import('./account/MyAccount.vue') },
  'eventmenu.accountDetail': { load: () => import('./account/AccountDetail.vue') },
  'eventmenu.passwordModify': { load: () => import('./account/PasswordModify.vue') },
  'eventmenu.showqrCode': { load: () => import('./account/OwnQrCode.vue') },
  'eventmenu.logOffAccount': { load: () => import('./deletion/LogOffAccount.vue') },
  'eventmenu.accountMain': { load: () => import('./help/AccountMain.vue') },
  'eventmenu.exclusiveConsultant': { load: () => import('./help/ExclusiveConsultant.vue') },
  'eventmenu.privacyPolicy': { load: () => import('./help/PrivacyPolicy.vue') },
  'eventmenu.about': { load: () => import('./help/AboutApp.vue') },
  'eventmenu.messageCenter': { load: () => import('./messages/MessageCenter.vue') },
  'eventmenu.accountMessageMain': { load: () => import('./messages/AccountMessageMain.vue') },
  'eventmenu.accountMessage': {
    load: () => import('./messages/AccountMessage.vue'),
    needsParams: true,
  },
  'eventmenu.bulletinList': {
    load: () => import('./bulletins/BulletinList.vue'),
    right: 'bulletin',
  },
  'eventmenu.bulletinEdit': {
    load: () => import('./bulletins/BulletinEdit.vue'),
    right: ({ id }) => (id ? 'bulletin' : 'bulletinEdit'),
  },
  'eventmenu.feedback': { load: () => import('./feedback/FeedbackForm.vue') },
  'eventmenu.feedbackList': { load: () => import('./feedback/FeedbackList.vue') },
  'eventmenu.personSetting': { load: () => import('./personal/PersonSetting.vue') },
  'eventmenu.storageSpace': {
    load: () => import('./storage/StorageSpace.vue'),
    right: 'storageSpaceView',
  },
  'eventmenu.resetSystem': {
    load: () => import('./reset/ResetSystem.vue'),
    right: 'systemResetEdit',
  },
} satisfies Screens
