import { askerOf, getUnitsOf, type GoodsAsker, type GoodsContext } from './goodsDetails'
import type { LinePricing, Offers } from './rules/policy'
import type { GoodsPage } from './search/types'
import type { LineStore } from './store/lineStore'

/** The document that goods are picked or scanned into. */
export interface LineDocument {
  store: LineStore
  context: () => GoodsContext
  /** Tells whether the document keeps a scanned code for later, as it takes no goods just now. */
  holdsBack?: (code: string) => boolean
}

/** Asks again when the document got another party or warehouse while the answer was on its way. */
export async function askFor<Reply>(
  order: LineDocument,
  ask: (asker: GoodsAsker) => Promise<Reply>,
): Promise<Reply> {
  const askerNow = () => askerOf({ store: order.store, context: order.context() })
  const asked = askerNow()
  const reply = await ask(asked)
  const now = askerNow()
  const stillHolds = (['partyId', 'pricing', 'storehouseId'] as const).every(
    (key) => now[key] === asked[key],
  )
  return stillHolds ? reply : askFor(order, ask)
}

/**
 * A new party's prices for all goods of the document, also for those that a page or a scan has
 * brought meanwhile at the former party's.
 */
export async function offersForAll(
  store: LineStore,
  pricing: LinePricing,
): Promise<Offers | undefined> {
  const goods = store.loadedGoods
  const offers = goods.length > 0 ? await pricing.getOffers?.(goods) : undefined
  return store.loadedGoods.length > goods.length ? offersForAll(store, pricing) : offers
}

/** Finds a page of goods, and puts its SKUs on offer with all their units. */
export async function offerPage(
  order: LineDocument,
  find: (asker: GoodsAsker) => Promise<GoodsPage>,
) {
  const { page, units } = await askFor(order, async (asker) => {
    const page = await find(asker)
    const skus = page.rows.filter((row) => !row.spu?.hasSpecs)
    return { page, units: await getUnitsOf(skus, asker) }
  })
  order.store.renewGoods(units)
  return page
}
