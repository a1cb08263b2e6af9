import type { SavedDocument } from '@/domain/documents/editor/types'
import { markGoodsStale } from '@/domain/goods/staleMarks'
import type { GoodsKey } from '@/domain/lines/rules/policy'
import {
  accepted,
  diraServices,
  type Envelope,
  type SaveTicket,
  StatusCode,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { PurchaseKind } from './kinds'
import type {
  BoughtGoods,
  PriceSyncOffer,
  PriceSyncRow,
  SavePurchaseRequest,
  SupplierPriceRow,
} from './saveTypes'
import type { PurchaseOrder } from './types'
import { toPurchaseOrder } from './wire'

export const savePurchase = (kind: PurchaseKind, order: SavePurchaseRequest, ticket: SaveTicket) =>
  diraServices.post<unknown>(kind.paths.save, order, { ticket })

/** Also reads the reply that is found by its key afterwards. */
export function toSavedPurchase(reply: unknown): SavedDocument {
  const order = toPurchaseOrder(accepted(reply as Sent<Envelope<PurchaseOrder>>))
  const { id, purchaseSn, optimisticLockVersion } = order
  return { id, ordersSn: purchaseSn, optimisticLockVersion }
}

/** The caller tells of a failure. */
export async function getSupplierPrices(supplierId: number, goods: readonly GoodsKey[]) {
  const reply = await diraServices.post<Envelope<SupplierPriceRow[]>>(
    '/admin/inner/orders/purchase/getSupplierWithPrices.ac',
    { supplierId, goodIds: goods.map(({ goodId }) => goodId) },
    { ignoreError: true },
  )
  return accepted(reply) ?? []
}

const BLANK_SYNC_ROW: PriceSyncRow = {
  ...{ goodId: 0, goodName: '', mainUnitName: '', factoryPrice: 0 },
  ...{ currentMinFactoryPrice: 0, currentMaxFactoryPrice: 0 },
}

/** A refusal offers nothing. The caller tells of a failure. */
export async function getPriceSyncOffer(
  supplierId: number,
  goods: BoughtGoods[],
): Promise<PriceSyncOffer> {
  const reply = await diraServices.post<Envelope<PriceSyncOffer>>(
    '/admin/inner/orders/purchase/getSynchronizeGoodsPurchasePricesInfo.ac',
    goods,
    { params: { supplierId }, ignoreError: true },
  )
  const offer = reply.statusCode === StatusCode.success ? reply.object : undefined
  return {
    // A row without its new price would wipe the goods' purchase price.
    rows: (offer?.rows ?? [])
      .filter((row) => row.currentMaxFactoryPrice != null)
      .map((row) => ({
        ...filled<PriceSyncRow>(BLANK_SYNC_ROW, row),
        currentMinFactoryPrice: Number(row.currentMinFactoryPrice ?? row.currentMaxFactoryPrice),
      })),
    existSkusFactoryPrice: Boolean(offer?.existSkusFactoryPrice),
  }
}

/** Gives the reason when the prices are refused. The caller tells of a failure. */
export async function editGoodsFactoryPriceBatch(
  rows: PriceSyncRow[],
  isUpdatePriceByRelation: boolean,
): Promise<string | undefined> {
  const reply = await diraServices
    .post<Envelope>('/admin/inner/goods/editGoodsFactoryPriceBatch.ac', rows, {
      params: { isUpdatePriceByRelation },
      ignoreError: true,
    })
    .finally(() => markGoodsStale())
  return reply.statusCode === StatusCode.success ? undefined : reply.content || '同步失败'
}
