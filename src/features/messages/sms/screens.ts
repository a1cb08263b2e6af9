/*
 * Registers the text message screens with the right they require and decides whether the feature
 * is offered at all. Components are imported when a screen is loaded, which keeps them out of the
 * initial bundle.
 */
import { AppContext } from '@/foundation/core/appContext'
import type { Screens } from '@/foundation/platform'

/** The maker's own demonstration companies send no text messages. */
const COMPANIES_WITHOUT_SMS = [1, 8]

/**
 * Without a known company the id counts as 0, which is not excluded, so isShowSmartSms alone
 * decides.
 */
export const offersSms = () =>
  AppContext.isShowSmartSms && !COMPANIES_WITHOUT_SMS.includes(AppContext.mainUserConfig?.cid ?? 0)

export const smsScreens = {
  'eventmenu.smsSetting': {
    load: () => import('./centre/SmsCentre.vue'),
    right: 'smConfigView',
  },
  'eventmenu.smsDetail': {
    load: () => import('./records/SmsDetail.vue'),
    right: 'smConfigView',
    needsParams: true,
  },
  'eventmenu.smBatchSending': {
    load: () => import('./batch/SmBatchSending.vue'),
    right: 'smConfigView',
  },
  'eventmenu.smsService': {
    load: () => import('./service/SmsService.vue'),
    right: 'smConfigView',
  },
} satisfies Screens
