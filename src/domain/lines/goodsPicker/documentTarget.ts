/*
 * Connects the goods picker to a document's line store. The picker reads quantities, prices and
 * counts through the target, and its changes go back through store methods that may answer with a
 * refusal, which `isTaken` turns into a yes or no. Nothing is copied into the target's callbacks:
 * they look up the store and call `context()` when they run, so they follow a change of party or
 * warehouse.
 */
import type { NewGoods } from '@/domain/goods/additions'
import { toastShow, withSpinner } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { type LineDocument, offerPage } from '../lineDocument'
import { goodsTitle, typeQuantity } from '../lineKeypad'
import { logLine } from '../lineLog'
import { openLineWindow, openSpecWindow } from '../pickers/lineWindows'
import { isTaken } from '../refusals'
import { isFreeGift, isPicked } from '../rules/lines'
import { isLessLimitPrice } from '../rules/prices'
import type { OrderLine } from '../rules/types'
import { lacksSupplier, searchGoods } from '../search/api'
import type { LineStore } from '../store/lineStore'
import { addOneOf, takeGoods } from '../takeGoods'
import type { PickTarget, QuantityControl } from './pickTarget'

async function askQuantity({ store, context }: LineDocument, line: OrderLine): Promise<void> {
  logLine(context(), '选择商品-单品模式-聚焦数量输入框', line)
  const quantity = await (store.policy.picker.isClassic
    ? typeQuantity(store, line)
    : openKeyBoard({
        title: '修改数量',
        hint: goodsTitle(line),
        value: line.quantity,
        unit: line.unitName,
        places: store.policy.quantityPrecision,
        takesOnBack: true,
      }))
  // Undefined means that no quantity was given, and the line stays as it is. A 0 is an answer and
  // goes to the store like any other quantity.
  if (quantity !== undefined) isTaken(store.setQuantity(line, quantity))
}

/**
 * A line shows one tag, and the first that fits wins: a free gift below its limit price is marked
 * as a gift only. The pricing's own tag comes last.
 */
function tagOf({ store }: LineDocument, line: OrderLine): string | undefined {
  if (isFreeGift(line, store.policy)) return '赠品'
  if (store.policy.signOf(line) < 0) return '换货'
  return isLessLimitPrice(line, store) ? '低于限价' : store.pricing?.tagOf?.(line)
}

/**
 * The quantity stays undefined until the line is picked, which keeps an untouched unit apart from
 * one with a number. The price is missing where the document has no pricing or the line is
 * unpriced.
 */
function controlOf(order: LineDocument, line: OrderLine): QuantityControl {
  const { store } = order
  const { unitName, price, truePrice, isUnpriced } = line
  return {
    unitName,
    quantity: isPicked(line) ? line.quantity : undefined,
    set: (quantity) => isTaken(store.setQuantity(line, quantity)),
    ask: () => askQuantity(order, line),
    price: store.pricing && !isUnpriced ? { price, truePrice, tag: tagOf(order, line) } : undefined,
    remove: () => isTaken(store.removeLine(line)),
  }
}

export const cartSums = ({ entries, sums, tellsAmounts, policy }: LineStore) => ({
  goodsCount: entries.length,
  totalQuantity: sums.totalQuantity,
  totalAmount: tellsAmounts ? sums.totalAmount : undefined,
  hasCents: policy.hasCents,
})

interface Ways {
  listsBought: boolean
  /** Takes a code as a scanner's. */
  takeCode(code: string): unknown
}

/** Lets the picker work straight on a document's lines. */
export function documentTarget(order: LineDocument, { listsBought, takeCode }: Ways): PickTarget {
  const { store, context } = order
  const { source, texts, picker, formPage, isOnlyQuoted } = store.policy
  const { isClassic, picturePath } = picker
  // Worked out once, when the target is built, as `boughtHint` is; both keep to the party of that
  // moment. A classic picker has records even before a party is chosen, any other needs an id
  // above 0.
  const hasRecords = source.party && (isClassic || context().partyId > 0)

  /** Goods with specs have no one SKU to add: the list shows them. */
  async function quoteNew({ id, name, skuEnable }: NewGoods) {
    if (skuEnable) return
    // No goods number comes back when nothing was added, and then no success is announced.
    const goodsSn = await withSpinner(addOneOf({ store, context: context() }, id))
    if (goodsSn) toastShow(`成功添加 ${name}`)
  }

  return {
    findPage: (model, query) => offerPage(order, (asker) => searchGoods(model, query, asker)),
    listedFor: () => [context().partyId, context().storehouseId],
    goodsOf: (goodsSn) => store.entryOf(goodsSn),
    controlsOf: (goodsSn) =>
      store.entryOf(goodsSn)?.unitList.map((line) => controlOf(order, line)) ?? [],
    quantityOfSpu: (spuId) => store.quantityOfSpu(spuId) || undefined,
    // Only counts of exactly 0 are dropped, so a category whose count is below 0 stays in the map.
    categoryCounts: (rootOf) =>
      new Map([...store.categoryCounts(rootOf)].filter(([, count]) => count !== 0)),

    async openSku(goodsSn) {
      // The goods number goes along, so the store can judge a full document by the goods that are
      // to be opened.
      if (!isTaken(store.refusalWhenFull(goodsSn))) return
      const hint = '单品列表-点击打开-修改单个商品信息 openModifyGoodsInfoByUnit'
      context().logStep?.(hint, { goodsSn })
      await openLineWindow({ store, context: context(), goodsSn })
    },
    async openItem({ spuId, goodsSn }) {
      // The limit is asked about only while the document holds none of this item. One that already
      // has a quantity can still be opened and changed when the document is full.
      if (store.quantityOfSpu(spuId) === 0 && !isTaken(store.refusalWhenFull())) return
      const hint = `点击获取商品多规格信息，并且打开商品详情选择Modal,goodsSn:${goodsSn}`
      context().logStep?.(hint, { spuId })
      await openSpecWindow({ store, context: context(), spuId })
    },
    pictureAsker: picturePath && {
      path: picturePath,
      take: (goodsId) => takeGoods(order, goodsId),
    },
    takesMore: () => isTaken(store.refusalWhenFull()),
    takeCode: isClassic ? takeCode : undefined,
    takeNew: isOnlyQuoted ? quoteNew : undefined,
    itemPrice: store.pricing && source.party?.itemPrice,
    formPage,
    boughtHint: lacksSupplier(source, context())
      ? '先在单据上选择供应商，或到“全部”里选'
      : undefined,
    boughtTexts: hasRecords && listsBought ? texts : undefined,
  }
}
