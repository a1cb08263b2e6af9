/*
 * Keeps the QR-code label setting for as long as its user needs it, and lets her edit it in a
 * window.
 */
import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface/userConfig'
import { defineWindow, toastShow } from '@/foundation/platform'
import { getQrCodePrintSetting } from '../api'
import { toQrCodeSetting } from '../rules/labelSettings'

const openWindow = defineWindow(() => import('./QrCodeLabelWindow.vue'))

/** The user's settings for QR-code labels. What she has edited holds even if its save fails. */
export function useQrCodeLabels() {
  // Held as a promise, so that edit and setting wait for the same load. If that fails, the default
  // setting takes its place.
  let current = getQrCodePrintSetting().catch(() => toQrCodeSetting())

  async function edit() {
    const edited = await openWindow({ setting: await current })
    if (!edited) return
    // Replaced before the save is sent, so printing meanwhile already uses the new setting.
    current = Promise.resolve(edited)
    await saveOrUpdateUserConfig('qrCodePrintSetting', edited, { ignoreError: true }).then(
      () => toastShow('保存成功！', { duration: 'short' }),
      () => toastShow('服务器开了个小差！'),
    )
  }

  return { edit, setting: () => current }
}
