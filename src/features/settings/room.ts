import type { Room } from '@/foundation/platform'
import { accountScreens } from './accountScreens'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.companyConfig': { pageType?: 'company' | 'config'; openPage?: 'watermark' }
    'eventmenu.industryInformation': object
    /** With the names of a section and of one of its groups, that group opens at once. */
    'eventmenu.industryFunConfig': { cfgParentName?: string; cfgModalName?: string }
  }
}

export default {
  screens: {
    ...accountScreens,
    'eventmenu.companyConfig': {
      load: () => import('./companyConfig/CompanyConfig.vue'),
      right({ pageType, openPage }) {
        if (openPage) return 'systemConfigEdit'
        return pageType === 'company' ? 'companyConfig' : 'companyConfigView'
      },
    },
    'eventmenu.industryInformation': {
      load: () => import('./industry/IndustryInformation.vue'),
      right: 'companyConfig',
    },
    'eventmenu.industryFunConfig': { load: () => import('./industry/IndustryFunConfig.vue') },
  },
} satisfies Room
