/*
 * Adapts a document's line store to the interface that the stock picker and its windows work with.
 * Reads turn store entries into unit rows, and writes go back as the whole list of unit lines for
 * one goods number. No quantities are kept here: each call asks the store again, so the store
 * stays their one holder. Searches go through offerPage, which hands them the asker that they
 * search with.
 */
import { cartSums } from '@/domain/lines/goodsPicker/documentTarget'
import { type LineDocument, offerPage } from '@/domain/lines/lineDocument'
import { MUL_SPEC_DATA } from '@/domain/lines/preferences'
import { isTaken } from '@/domain/lines/refusals'
import { isPicked } from '@/domain/lines/rules/lines'
import { getSkusOfItem, searchGoods, selectGoods } from '@/domain/lines/search/api'
import { stockGoodsFields } from './stockPicker'
import type { StockDocument } from './types'

/** A document with a line store, one line a unit, as the stock picker and its windows see it. */
export function storeQuantities(
  order: LineDocument,
  documentName: string,
): Omit<StockDocument, 'takeCode'> {
  const { store } = order

  return {
    rules: { kind: 'move', documentName },
    goodsOf(goodsSn) {
      const entry = store.entryOf(goodsSn)
      // A line that isPicked turns down shows undefined instead of its stored number, because
      // undefined means not entered.
      const unitList = entry?.unitList.map((line) => ({
        unitId: line.unitId,
        unitName: line.unitName,
        rate: line.rate,
        quantity: isPicked(line) ? line.quantity : undefined,
        price: store.pricing && line.truePrice,
      }))
      return entry && unitList && { ...entry, unitList }
    },
    /** A line that is emptied gives up the price that it had in a draft. */
    setQuantity(goodsSn, unitId, quantity) {
      const lines = store.entryOf(goodsSn)?.unitList.map((line) => {
        if (line.unitId !== unitId) return line
        // A picked line that goes from 3 to 5 keeps its other fields. Set to 0, or not picked
        // before, it is offered anew. The quantity comes last so that it wins in both cases.
        return { ...(isPicked(line) && quantity > 0 ? line : store.offeredAnew(line)), quantity }
      })
      return store.replaceLines(goodsSn, lines ?? [])
    },
    prepare: (goodsSn) => store.refusalWhenFull(goodsSn),

    findPage: (model, query) =>
      offerPage(order, (asker) =>
        model === MUL_SPEC_DATA.GOOD_MODEL
          ? searchGoods(model, query, asker)
          : selectGoods(stockGoodsFields(query), asker),
      ),
    listedFor: () => [order.context().storehouseId],
    async findSkus(spuId) {
      const { rows } = await offerPage(order, async (asker) => ({
        rows: await getSkusOfItem(spuId, asker),
        total: 1,
      }))
      return rows.map(({ goodsSn }) => goodsSn)
    },
    // A sum of 0 becomes undefined, so goods without a quantity report none.
    quantityOfSpu: (spuId) => store.quantityOfSpu(spuId) || undefined,
    categoryCounts: (rootOf) => store.categoryCounts(rootOf),
    pickedGoods: () => store.entries.map(({ goodsSn }) => goodsSn),
    sums: () => cartSums(store),
    removeGoods: (goodsSn) => isTaken(store.removeGoods(goodsSn)),
  }
}
