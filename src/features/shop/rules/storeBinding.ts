import type { ComStoreOption, Storehouse } from '@/domain/company/types'
import type { Sent } from '@/foundation/core/http/sent'
import type { ShopStore } from '../types'

export interface StoreRow {
  /** 0 is the public store. */
  storeId: number
  storeName: string
  enable: boolean
  storehouseIds: number[]
}

/** An entry of an older version names the switch differently. */
export type SavedStore = Sent<ShopStore & { isSelectable: number }>

const PUBLIC_STORE: ComStoreOption = { val: 0, text: '公共门店' }

const isEnabled = ({ storeId, storeSelectable, isSelectable }: SavedStore) =>
  Number(storeId ?? 0) === 0 || Number(storeSelectable) === 1 || Number(isSelectable) === 1

/** The public store and then the others, as the shop serves them. */
export function storeRows(stores: readonly ComStoreOption[], saved: readonly SavedStore[]) {
  return [PUBLIC_STORE, ...stores.filter(({ val }) => val !== PUBLIC_STORE.val)].map(
    ({ val, text }): StoreRow => {
      const own = saved.find(({ storeId }) => Number(storeId ?? 0) === val)
      return {
        storeId: val,
        storeName: text || PUBLIC_STORE.text,
        enable: isEnabled(own ?? { storeId: val }),
        storehouseIds: [...(own?.storehouseIds ?? [])],
      }
    },
  )
}

/** What is bound stays in the choice, even if it was disabled or moved since. */
export const storehousesFor = (
  { storeId, storehouseIds }: Pick<StoreRow, 'storeId' | 'storehouseIds'>,
  all: readonly Storehouse[],
) =>
  all.filter(
    (storehouse) =>
      storehouseIds.includes(storehouse.id) ||
      (storehouse.status === 1 && (storeId === 0 || storehouse.storeId === storeId)),
  )

/** A store that is neither enabled nor has warehouses is left out. */
export const toShopStores = (rows: readonly StoreRow[]): ShopStore[] =>
  rows
    .filter(({ storeId, enable, storehouseIds }) => !storeId || enable || storehouseIds.length > 0)
    .map(({ storeId, enable, storehouseIds }) => ({
      storeId,
      storeSelectable: storeId === 0 || enable ? 1 : 0,
      storehouseIds,
    }))

/** The stores that buyers may choose; always with the public one. */
export const selectableStoreIds = (saved: readonly SavedStore[]) => [
  ...new Set([0, ...saved.filter(isEnabled).map(({ storeId }) => Number(storeId ?? 0))]),
]
