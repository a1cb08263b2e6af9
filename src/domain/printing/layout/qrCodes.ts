import type { PrintElement } from '@/foundation/plugins/printData'
import type { QrCodeSetting } from '../types'
import { printable } from './text'

/** Stands for the link to the electronic receipt of whichever order is printed. */
export const ORDER_CODE = '/brd/static/view#/offlineOrderDetail'

/** The codes at the end of a document. Empty and repeated ones are left out. */
export function layOutQrCodes(setting?: QrCodeSetting, orderURL = ''): PrintElement[] {
  if (!setting?.enable) return []
  const codes = setting.text
    .map((text, index) => ({ text, caption: setting.qrCodedescrip[index] ?? '' }))
    .filter(({ text }, index) => setting.text.indexOf(text) === index)
    .map((code) => (code.text === ORDER_CODE ? { ...code, text: orderURL } : code))
    .filter(({ text }) => text)
  if (codes.length === 0) return []

  const shared = {
    text: codes.map(({ text }) => text),
    qrCodedescrip: codes.map(({ caption }) => printable(caption)),
    num: codes.length,
    slogan: printable(setting.slogan),
    isColumn: setting.isColumn,
  }
  return setting.imgUrl && codes.length > 1
    ? [{ type: 4, imgUrl: setting.imgUrl, ...shared }]
    : [{ type: 2, format: 1, line: 0, ...shared }]
}
