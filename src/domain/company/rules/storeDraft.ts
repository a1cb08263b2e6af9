import type { ComStore } from '../types'

/** It holds what every store may use, and is nobody's to change. */
export const PUBLIC_STORE_ID = 0

export const NEW_STORE = { showOrder: 100, phoneShowInWechatShop: 0 }

export function problemOfStore({
  storeName,
  showOrder,
  phone,
}: Partial<ComStore>): string | undefined {
  if (!storeName) return '请填写名称！'
  if (!showOrder) return '排序值须为正整数'
  if (phone && !/^[\d-]+$/.test(phone)) return '电话必须是数字或-'
  return undefined
}
