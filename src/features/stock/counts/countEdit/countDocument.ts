import { NO_CATEGORY } from '@/domain/lines/goodsPicker/listChoices'
import { MUL_SPEC_DATA } from '@/domain/lines/preferences'
import { searchGoods } from '@/domain/lines/search/api'
import { sum, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { reportFailure } from '@/foundation/platform'
import { stockGoodsFields } from '../../lines/stockPicker'
import type { StockDocument } from '../../lines/types'
import { getGoodsWithCounts } from '../linesApi'
import { totalsOf, withQuantity } from '../rules/counted'
import type { CountedGoods } from '../types'
import { BELOW_SERIAL_NOS, type Share } from './openShare'

type OwnWays = Pick<StockDocument, 'removeGoods' | 'takeCode' | 'createGoods'>

/** Lets the picker, the prompt and the unit window work on a sub-order. */
export function countDocument(share: Share, ways: OwnWays): StockDocument {
  const { tally, place } = share
  const storehouseId = () => place().header.storehouseId
  const counted = () => tally.order.value.flatMap((goodsSn) => tally.goodsOf(goodsSn) ?? [])

  async function readPage(conditions: object) {
    const page = await getGoodsWithCounts(place(), conditions)
    tally.learn(page.rows, storehouseId())
    return page
  }

  async function readSkus(spuIds: number[], page = 1): Promise<CountedGoods[]> {
    const { rows, total } = await readPage({ spuIds, page })
    const own = rows.filter(({ spuId }) => spuIds.includes(spuId))
    return page < total ? [...own, ...(await readSkus(spuIds, page + 1))] : own
  }

  return {
    ...ways,
    rules: { kind: 'count' },
    goodsOf: tally.goodsOf,
    pickedGoods: () => tally.order.value,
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
      const asker = { partyId: 0, source: {}, storehouseId: storehouseId() }
      const page = await searchGoods(model, query, asker)
      if (page.rows.length > 0) await readSkus(page.rows.map((row) => row.spuId))
      return page
    },
    findSkus: async (spuId) => (await readSkus([spuId])).map((sku) => sku.goodsSn),

    quantityOfSpu(spuId) {
      const skus = counted().filter((goods) => goods.spuId === spuId)
      return skus.length > 0 ? toNumber(sumBy(skus, (sku) => totalsOf(sku).unitNumber)) : undefined
    },

    categoryCounts(rootOf) {
      const counts = new Map<number, number>()
      for (const [categoryId, total] of tally.categories) {
        const root = rootOf(categoryId) ?? NO_CATEGORY
        counts.set(root, toNumber(sum([counts.get(root), total])))
      }
      return counts
    },
  }
}
