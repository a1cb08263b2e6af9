/*
 * Declares the settings screens and four entries for the list of functions. Each screen is keyed
 * by its state name and loads its component through a dynamic import, so the component's code is
 * fetched only when `load` is called. A screen may also name a right, as fixed text or as a
 * function of its parameters, and may declare that it needs parameters. Three of the entries point
 * to a state declared here, while the fourth opens a help page through its own function.
 */
import bellRinging from '@phosphor-icons/core/duotone/bell-ringing-duotone.svg?raw'
import identificationCard from '@phosphor-icons/core/duotone/identification-card-duotone.svg?raw'
import lightning from '@phosphor-icons/core/duotone/lightning-duotone.svg?raw'
import storefront from '@phosphor-icons/core/duotone/storefront-duotone.svg?raw'
import { baseSet, otherSet, shopBaseInfo } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

/**
 * `satisfies` checks the object against Room but keeps its exact type, so the literal state names
 * are not widened.
 */
export default {
  screens: {
    // The account tab and what lies behind it, apart from the company's administration.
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
      // Unlike the two message screens above, this one declares that it cannot do without
      // parameters.
      load: () => import('./messages/AccountMessage.vue'),
      needsParams: true,
    },
    'eventmenu.bulletinList': {
      load: () => import('./bulletins/BulletinList.vue'),
      right: 'bulletin',
    },
    'eventmenu.bulletinEdit': {
      load: () => import('./bulletins/BulletinEdit.vue'),
      // With an id an existing bulletin is opened, for which the reading right is enough. Without
      // one, or with 0, a new bulletin is written, which takes the editing right.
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
    'eventmenu.comStoreList': {
      load: () => import('./stores/StoreList.vue'),
      right: 'companyConfigView',
    },
    'eventmenu.comStoreDetailEdit': {
      // The right is the same as for the list of stores, so whoever can open the list can also
      // open a store from it.
      load: () => import('./stores/StoreDetail.vue'),
      right: 'companyConfigView',
      needsParams: true,
    },
    'eventmenu.userManList': { load: () => import('./staff/StaffList.vue'), right: 'userMan' },
    'eventmenu.userManEdit': { load: () => import('./staff/StaffEdit.vue'), right: 'userMan' },
    'eventmenu.pubroleList': { load: () => import('./roles/RoleList.vue'), right: 'roleManView' },
    'eventmenu.pubroleEdit': { load: () => import('./roles/RoleEdit.vue'), right: 'roleManView' },
    'eventmenu.companyConfig': {
      load: () => import('./companyConfig/CompanyConfig.vue'),
      // One component serves several purposes, so the right depends on how it is opened.
      right({ pageType, openPage }) {
        // This is tested first, so the watermark page asks for systemConfigEdit even when pageType
        // is 'company'.
        if (openPage === 'watermark') return 'systemConfigEdit'
        // A pageType of 'company' takes companyConfig; anything else, including none at all, takes
        // companyConfigView.
        return pageType === 'company' ? 'companyConfig' : 'companyConfigView'
      },
    },
    'eventmenu.industryInformation': {
      load: () => import('./industry/IndustryInformation.vue'),
      right: 'companyConfig',
    },
    'eventmenu.industryFunConfig': { load: () => import('./industry/IndustryFunConfig.vue') },
    'eventmenu.noticeSettingList': {
      load: () => import('./workNotices/NoticeList.vue'),
      right: 'noticeEdit',
    },
    'eventmenu.noticeSettingDetail': {
      // The list and the detail share one right, but only the detail depends on parameters.
      load: () => import('./workNotices/NoticeDetail.vue'),
      right: 'noticeEdit',
      needsParams: true,
    },
  },
  // prettier-ignore
  functions: [
    { key: 'COMSTORE', hashValue: '6', name: '门店管理', hint: '各个门店', drawing: storefront, state: 'eventmenu.comStoreList', heading: shopBaseInfo, place: 60 },
    { key: 'USERMGMT', hashValue: '7', name: '员工管理', hint: '帐号、权限', drawing: identificationCard, state: 'eventmenu.userManList', heading: shopBaseInfo, place: 70 },
    { key: 'NOTICESETTING', hashValue: '71', name: '通知设置', hint: '谁收到提醒', drawing: bellRinging, state: 'eventmenu.noticeSettingList', heading: baseSet, place: 860 },
    { key: 'QUICKSTART', hashValue: '100', name: '快速入门', hint: '看教程', drawing: lightning, heading: otherSet, place: 870, open: async () => (await import('@/foundation/services/links/destinations')).goHelpChart() },
  ],
} satisfies Room
