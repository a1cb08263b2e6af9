import { logBackPress } from '@/foundation/core/log'
import { defineWindow } from '@/foundation/platform'

/** Answers true once the settings are saved. */
export const openWatermarkSettings = defineWindow(() => import('./WatermarkSettings.vue'))

export function logBackStep(step: 'watermarkerFontSetModal' | 'gobackButtonClick'): void {
  logBackPress(`CompanyConfigCtrl_${step}`)
}
