/*
 * Maps each screen name to a component that is imported only when the screen is loaded, and to the
 * right it asks for: editing for the settings, viewing for the other two.
 */
import type { Screens } from '@/foundation/platform'

/** Notices to clients and fans through the company's official account. */
export const noticeScreens = {
  'eventmenu.noticeSetting': {
    load: () => import('./editor/NoticeSetting.vue'),
    right: 'marketingManagementEdit',
  },
  'eventmenu.noticeRecord': {
    load: () => import('./records/NoticeRecords.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.wechatNoticeMain': {
    load: () => import('./WechatNoticeMain.vue'),
    right: 'marketingManagementView',
  },
} satisfies Screens
