import type { Room } from '@/foundation/platform'
import { accountScreens } from './accountScreens'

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
