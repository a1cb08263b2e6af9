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
import type { Sent } from '@/foundation/core/http/sent'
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

/** A row of the offer. It goes back as it came, with its new price. */
interface OfferedPrice {
  sent: Sent<PriceSyncRow>
  lowest: number
  highest: number
}

export interface PriceOffer {
  rows: OfferedPrice[]
  /** Goods that have one purchase price were bought at several. */
  isSpread: boolean
}

/** A refusal offers nothing. The caller tells of a failure. */
export async function getPriceSyncOffer(
  supplierId: number,
  goods: BoughtGoods[],
): Promise<PriceOffer> {
  const reply = await diraServices.post<Envelope<PriceSyncOffer>>(
    '/admin/inner/orders/purchase/getSynchronizeGoodsPurchasePricesInfo.ac',
    goods,
    { params: { supplierId }, ignoreError: true },
  )
  const offer = reply.statusCode === StatusCode.success ? reply.object : undefined
  return {
    // A row without its new price would wipe the goods' purchase price.
    rows: (offer?.rows ?? []).flatMap((sent) => {
      const { currentMinFactoryPrice: lowest, currentMaxFactoryPrice: highest } = sent
      return highest == null
        ? []
        : { sent, lowest: Number(lowest ?? highest), highest: Number(highest) }
    }),
    isSpread: Boolean(offer?.existSkusFactoryPrice),
  }
}

/** Gives the reason when the prices are refused. The caller tells of a failure. */
export async function editGoodsFactoryPriceBatch(
  rows: Sent<PriceSyncRow>[],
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
