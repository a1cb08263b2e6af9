import type { Sent } from '@/foundation/core/http/sent'
import { isStopped } from '@/foundation/core/numbers/flags'
import type { ShopPayConfig, StorePayConfig } from '../settingsTypes'

/** The ways of payment that bring a shop order to a warehouse and an account. */
export const PAY_METHODS = ['cod', 'wxpay', 'wechatQrcode', 'balance'] as const
export type PayMethod = (typeof PAY_METHODS)[number]

export const PAY_TYPES: Record<PayMethod, number> = {
  cod: 1,
  wxpay: 2,
  wechatQrcode: 3,
  balance: 4,
}

export interface PayPlace {
  storehouseId: number | null
  accountId: number | null
}

export interface StorePayRow extends PayPlace {
  storeId: number
  storeName: string
}

/** A setting by store is on as soon as the record has an entry of that payment. */
export const hasStoreSettings = ({ lstStorePayConfig }: Sent<ShopPayConfig>, method: PayMethod) =>
  !!lstStorePayConfig?.some(({ payType }) => payType === PAY_TYPES[method])

export function storePayRows(
  stores: readonly { storeId: number; storeName: string }[],
  saved: readonly Sent<StorePayConfig>[],
  method: PayMethod,
): StorePayRow[] {
  return stores.map(({ storeId, storeName }) => {
    const own = saved.find(
      (entry) => entry.storeId === storeId && entry.payType === PAY_TYPES[method],
    )
    return {
      storeId,
      storeName,
      storehouseId: own?.storehouseId ?? null,
      accountId: own?.accountId ?? null,
    }
  })
}

const isSet = ({ storehouseId, accountId }: PayPlace) => storehouseId !== null || accountId !== null

export const hasOwnPlace = (rows: readonly PayPlace[] = []) => rows.some(isSet)

/** A payment that is set by store while no store has a value keeps one empty entry as its mark. */
export function toStorePayConfigs(tables: Partial<Record<PayMethod, readonly StorePayRow[]>>) {
  return PAY_METHODS.flatMap((method): StorePayConfig[] => {
    const rows = tables[method]
    if (!rows) return []
    const payType = PAY_TYPES[method]
    const entries = rows.filter(isSet).map(({ storeId, storehouseId, accountId }) => ({
      storeId,
      payType,
      storehouseId,
      accountId,
    }))
    return entries.length > 0
      ? entries
      : [{ storeId: 0, payType, storehouseId: null, accountId: null }]
  })
}

interface Choosable {
  id: number
  storeId?: number | null
  /** Absent for one that is enabled. */
  status?: number
}

/** A store is offered what is its own, the public one everything. What is chosen always stays. */
export const offeredTo = <Item extends Choosable>(
  storeId: number,
  items: readonly Item[],
  chosen: number | null,
) =>
  items.filter(
    (item) =>
      item.id === chosen ||
      (!isStopped(item) && (storeId === 0 || (item.storeId ?? 0) === storeId)),
  )
