/*
 * Fits the shared document editor to transfers. `TRANSFER_EDITOR` tells it how to read back, save
 * and name them, and `transferPolicy` how their lines behave and what they are priced at. The
 * price comes from a company setting, and cost prices also depend on the user's rights.
 */
import { setting } from '@/domain/company/settings'
import type { EditorKind } from '@/domain/documents/editor/types'
import { companyPolicy } from '@/domain/lines/companyPolicy'
import type { LinePolicy, LinePricing } from '@/domain/lines/rules/policy'
import type { OrderLine } from '@/domain/lines/rules/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import { getOrderType } from '@/foundation/core/constants/goodsPicker'
import { product, toNumber } from '@/foundation/core/numbers/exact'
import { getTransfer, toSavedTransfer, transferPictures } from '../api'
import { TRANSFER } from '../kind'

export const TRANSFER_EDITOR: EditorKind<ReturnType<typeof toSavedTransfer>> = {
  document: TRANSFER,
  backupName: 'backUpTransferGoodsData',
  picturesOf: ({ ordersSn }) => transferPictures(ordersSn),
  texts: {
    editor: '调拨开单',
    draft: '调拨草稿',
    action: '调拨',
    noDepot: '无有效仓库，请检查所属门店是有分配仓库',
    batchShort: '商品批次库存不足',
  },
  takesStock: () => true,
  toSaved: toSavedTransfer,
  // Loads the whole transfer but hands on only its order.
  getStanding: async (orderNo) => (await getTransfer(orderNo)).order,
}

/**
 * The stock's cost is per main unit and is multiplied by the rate: 2.5 at a rate of 12 gives 30.
 * The factory price is taken as it stands.
 */
const PRICES: Partial<Record<string, (line: OrderLine) => number | undefined>> = {
  storeCostPrice: ({ storeCostPrice, rate }) => toNumber(product(storeCostPrice, rate)),
  factoryPrice: ({ factoryPrice }) => factoryPrice,
}

/** Whoever may not see what goods cost moves them without prices. */
function pricingOf(priceKey: string): LinePricing | undefined {
  // A key that is not in `PRICES` needs no right and leads to the line's `tradePrice`.
  const costOf = PRICES[priceKey]
  if (!priceKey || (costOf && !getUserAccResource('goodsManPurchasePrice'))) return undefined
  return {
    quote: (line) => ({ price: (costOf ? costOf(line) : line.tradePrice) ?? 0, discount: 100 }),
  }
}

/**
 * Reads the setting and the right at each call. The company's policy is spread first, so that the
 * transfer's own rules replace it.
 */
export function transferPolicy(): LinePolicy {
  const priceKey = setting('storeTransferOrderPrice')
  return {
    ...companyPolicy(),
    linesPerUnit: 'one',
    pricing: pricingOf(priceKey),
    source: {
      orderType: getOrderType(TRANSFER.states.editor()),
      asksCostPrice: priceKey === 'storeCostPrice',
    },
  }
}
