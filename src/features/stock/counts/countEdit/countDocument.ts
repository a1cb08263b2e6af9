/*
 * Presents the tally of an open sub-order as a `StockDocument`. Lookups such as `goodsOf` answer
 * at once from the tally, so pages and SKUs are learned there before they are returned; goods with
 * specs on a searched page are the exception, as their lines load behind it. Edits go to the tally
 * too, and no state is kept here.
 */
import { getUnitsOf } from '@/domain/lines/goodsDetails'
import { NO_CATEGORY } from '@/domain/lines/goodsPicker/listChoices'
import { MUL_SPEC_DATA } from '@/domain/lines/preferences'
import type { GoodsKey } from '@/domain/lines/rules/policy'
import { getSkusOfItem, searchGoods } from '@/domain/lines/search/api'
import { unlessFailed } from '@/foundation/core/http'
import { add, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { reportFailure } from '@/foundation/platform'
import { stockGoodsFields } from '../../lines/stockPicker'
import type { StockDocument } from '../../lines/types'
import { getGoodsWithCounts } from '../linesApi'
import { totalsOf, uncountedGoods, withQuantity } from '../rules/counted'
import type { CountedGoods } from '../types'
import { BELOW_SERIAL_NOS, type Share } from './openShare'
import { findGoods } from './scanning'

type OwnWays = Pick<StockDocument, 'isGone' | 'removeGoods' | 'takeCode' | 'createGoods'>

/** Lets the picker, the prompt and the unit window work on a sub-order. */
export function countDocument(share: Share, ways: OwnWays): StockDocument {
  const { tally, place } = share
  // Asked anew at each use, as the warehouse may change while the sub-order stays open.
  const storehouseId = () => place().header.storehouseId
  const counted = () => tally.order.value.flatMap((goodsSn) => tally.goodsOf(goodsSn) ?? [])

  async function readPage(conditions: object) {
    const page = await getGoodsWithCounts(place(), conditions)
    tally.learn(page.rows, storehouseId())
    return page
  }

  const asker = () => ({ partyId: 0, source: {}, storehouseId: storehouseId() })

  /** The goods mode does not tell what is counted, so whatever the tally may lack is asked for first. */
  async function learnSkus(skus: readonly GoodsKey[]) {
    // Once the tally is complete, goods missing from it are known to be uncounted; before that, a
    // gap may just mean they were not asked for.
    const isKnown = ({ goodsSn }: GoodsKey) => tally.isComplete() || !!tally.goodsOf(goodsSn)
    const unknown = skus.filter((sku) => !isKnown(sku))
    await Promise.all(unknown.map(({ goodsSn }) => findGoods(share, goodsSn)))
    // Held once, so that the units are learned for the warehouse they were asked for, even if
    // another is chosen meanwhile.
    const here = asker()
    // `isKnown` is tested again after the search: an item that is still unknown is left out, so it
    // is not learned as uncounted when it may have been counted.
    const units = await getUnitsOf(skus.filter(isKnown), here)
    tally.learn(uncountedGoods(units, here.storehouseId), here.storehouseId)
  }

  return {
    ...ways,
    rules: { kind: 'count' },
    goodsOf: tally.goodsOf,
    pickedGoods: () => (ways.isGone?.() ? [] : tally.order.value),
    loadPicked: share.loadAll,
    sums: () => ({ ...tally.totals.value, totalQuantity: tally.totals.value.unitNumber }),

    // Without an answer, the units that are known can still be counted.
    prepare: (goodsSn) =>
      share.loadUnits(goodsSn).then(
        () => undefined,
        () => undefined,
      ),

    setQuantity(goodsSn, unitId, quantity) {
      const edit = (goods: CountedGoods) => withQuantity(goods, unitId, quantity)
      const goods = tally.goodsOf(goodsSn)
      // Tries the edit on the goods without storing it; the same function then goes to the tally.
      // The caller gets a message for this refusal alone, as a later failure is reported apart.
      if (goods && share.isBelowSerialNos(edit(goods))) return { message: BELOW_SERIAL_NOS }
      tally.change(goodsSn, edit).catch(reportFailure)
      return undefined
    },

    async findPage(model, query) {
      if (model === MUL_SPEC_DATA.SINGLE_MODEL) {
        const { rows, total } = await readPage(stockGoodsFields(query))
        return {
          rows: rows.map(({ goodId, goodsSn, spuId }) => ({ goodId, goodsSn, spuId })),
          total,
        }
      }
      const page = await searchGoods(model, query, asker())
      await learnSkus(page.rows.filter((row) => !row.spu?.hasSpecs))
      // What is counted of goods with specs is known with all their lines, which the page does not wait for.
      if (page.rows.some((row) => row.spu?.hasSpecs)) void unlessFailed(share.loadAll())
      return page
    },
    listedFor: () => [storehouseId()],
    async findSkus(spuId) {
      const skus = await getSkusOfItem(spuId, asker())
      await learnSkus(skus)
      return skus.map(({ goodsSn }) => goodsSn)
    },

    quantityOfSpu(spuId) {
      const skus = counted().filter((goods) => goods.spuId === spuId)
      // Undefined tells that nothing of the item is counted, which differs from a count of 0: SKUs
      // at 2 and 3 give 5, a single one at 0 gives 0.
      return skus.length > 0 ? toNumber(sumBy(skus, (sku) => totalsOf(sku).unitNumber)) : undefined
    },

    categoryCounts(rootOf) {
      const counts = new Map<number, number>()
      for (const [categoryId, total] of tally.categories) {
        const root = rootOf(categoryId) ?? NO_CATEGORY
        // Categories under one root add up: totals of 2 and 3 give 5 there. One whose root is not
        // found goes to `NO_CATEGORY`.
        counts.set(root, add(counts.get(root), total))
      }
      return counts
    },
  }
}
