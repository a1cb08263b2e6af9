/*
 * Maps route names to the screens behind them. Each `load` is a dynamic import, so a screen's code
 * is fetched when it is first asked for and not with this table. An entry can also name a right,
 * fixed or worked out from the route's parameters. `satisfies` checks the table against `Screens`
 * and still keeps the exact route names in its type.
 */
import type { Screens } from '@/foundation/platform'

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
    // The same right opens an existing bulletin in the editor, so whoever may see this list can
    // also open its entries.
    load: () => import('./bulletins/BulletinList.vue'),
    right: 'bulletin',
  },
  'eventmenu.bulletinEdit': {
    load: () => import('./bulletins/BulletinEdit.vue'),
    // The right depends on the parameters: with an id of 7 it is "bulletin", and without an id, or
    // with 0, it is "bulletinEdit".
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
