import { stillNamed } from '@/domain/documents/editor/stillNamed'
import type { SavedDocument } from '@/domain/documents/editor/types'
import { markGoodsStale } from '@/domain/goods/staleMarks'
import type { PurchaseKind } from '@/features/purchases/kinds'
import { savePurchase, toSavedPurchase } from '@/features/purchases/saveApi'
import type { SavePurchaseRequest } from '@/features/purchases/saveTypes'
import { RequestError, type SaveKeys, type SaveTicket } from '@/foundation/core/http'
import { markStale } from '@/foundation/platform'
import { getSpuGoodsDetails, insertGoods, updateGoods } from '../api'
import type { Road } from '../roads'
import { isNewGoods, itemsToStore, toGoodsUpdate, toNewGoods } from '../rules/goodsRecords'
import type { ImportItem } from '../types'
import { keepBothGoods } from './keepBothGoods'
import type { ImportItems } from './useImportItems'

type OrderHeader = Omit<SavePurchaseRequest['order'], 'purchaseSn' | 'optimisticLockVersion'>

/** The linked goods item is read again, as it may have changed since. */
async function caughtUp(item: ImportItem): Promise<ImportItem> {
  const { relationGoodsSpuId: spuId = 0, relationGoodsName: name, imgUrl, skuPriceEnable } = item
  const now = await getSpuGoodsDetails({ spuId, name, imgUrl }, skuPriceEnable)
  return now ? keepBothGoods(item, now) : item
}

/**
 * The requests of a save. Each thing has a key of its own, which outlives a failure: what was stored
 * before a save was cut off is found again, and never stored twice.
 */
export function useSaveSteps({ records }: Road, { items, keepStored }: ImportItems) {
  const keys = new Map<string, SaveKeys>()
  const orders = new Map<PurchaseKind, SavedDocument>()

  function stepTicket(step: string, whole: SaveTicket): SaveTicket {
    const own = keys.get(step) ?? { pendingKey: undefined }
    keys.set(step, own)
    return {
      get pendingKey() {
        return own.pendingKey
      },
      // The whole save's ticket keeps the user on the screen meanwhile.
      set pendingKey(key) {
        own.pendingKey = whole.pendingKey = key
      },
      confirmSend: async () => (await whole.confirmSend?.()) ?? true,
      confirmResend: () => whole.confirmResend(),
      reportBookedEarlier: () => whole.reportBookedEarlier(),
    }
  }

  /** Whether an earlier attempt may have stored the item, so that its numbers may be its own. */
  const isPending = (item: ImportItem) => keys.get(item.key)?.pendingKey !== undefined

  async function storeGoods(whole: SaveTicket): Promise<void> {
    const waiting: ImportItem[] = []
    // She may be asked about any of them, and think better of it: before anything is stored.
    for (const item of itemsToStore(items.value))
      waiting.push(isNewGoods(item) ? item : await caughtUp(item))
    try {
      for (const item of waiting) {
        const ticket = stepTicket(item.key, whole)
        const stored = isNewGoods(item)
          ? await insertGoods(toNewGoods(item, records), ticket)
          : await updateGoods(toGoodsUpdate(item, records), ticket)
        keepStored(item.key, stored)
        if (isNewGoods(item)) markGoodsStale({ change: 'inserted' })
      }
    } finally {
      if (waiting.length > 0) markGoodsStale()
    }
  }

  /** A draft that an earlier attempt has saved is brought up to date. */
  async function saveDraft(
    kind: PurchaseKind,
    header: OrderHeader,
    orderGood: SavePurchaseRequest['orderGood'],
    whole: SaveTicket,
  ): Promise<void> {
    if (orderGood.length === 0) return
    if (!orderGood.every(({ goodId }) => goodId)) throw new RequestError('badReply')
    const known = orders.get(kind)
    const { ordersSn: purchaseSn, optimisticLockVersion } = known ?? {}
    const order = { ...header, purchaseSn, optimisticLockVersion }
    const saveType = purchaseSn ? 'update' : 'insert'
    const ticket = stepTicket(kind.states.editor(), whole)
    const reply = await savePurchase(kind, { saveType, order, orderGood }, ticket)
    orders.set(kind, stillNamed(toSavedPurchase(reply), known))
    markStale('documents')
  }

  return {
    isPending,
    storeGoods,
    saveDraft,
    numberOf: (kind: PurchaseKind) => orders.get(kind)?.ordersSn,
  }
}
