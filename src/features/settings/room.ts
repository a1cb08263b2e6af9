import type { Room } from '@/foundation/platform'
import { accountScreens } from './accountScreens'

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
  }
}

export default {
  screens: {
    ...accountScreens,
    'eventmenu.comStoreList': {
      load: () => import('./stores/StoreList.vue'),
      right: 'companyConfigView',
    },
    'eventmenu.comStoreDetailEdit': {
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
      right({ pageType, openPage }) {
        if (openPage === 'watermark') return 'systemConfigEdit'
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
      load: () => import('./workNotices/NoticeDetail.vue'),
      right: 'noticeEdit',
      needsParams: true,
    },
  },
} satisfies Room
