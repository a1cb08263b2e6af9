import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { defineWindow } from '@/foundation/platform'

/** Answers true once the settings are saved. */
export const openWatermarkSettings = defineWindow(() => import('./WatermarkSettings.vue'))

export function logBackStep(step: 'watermarkerFontSetModal' | 'gobackButtonClick'): void {
  const time = dateFormat(new Date(), 'yyyy-MM-dd hh:mm:ss')
  setAliLog(`register_back_btn_${time}`, `CompanyConfigCtrl_${step}`)
}
