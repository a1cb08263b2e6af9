import { computed, shallowRef } from 'vue'
import { isSet } from '@/domain/goods/rules/unitPrices'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getLocalStorageWidthUser } from '@/foundation/core/accountStore'
import { reportFailure, showAlert } from '@/foundation/platform'
import { aiQueryGoodsList } from '../api'
import type { Road } from '../roads'
import { itemSums } from '../rules/amounts'
import { getGoodsListByRule, refreshGetResultGoodsByKey } from '../rules/grouping'
import { asStored, lacksOnlyNumber, linkGoods, withNewNumber } from '../rules/linking'
import { isSameSku } from '../rules/skus'
import {
  type CompanyLists,
  GOODS_RELATION_TYPE,
  type ImportItem,
  type ImportRow,
  type MatchedGoods,
  type RelationType,
  type ThirdPartyImport,
} from '../types'
import { useGoodsSnSeries } from './numberSeries'

export const isOpenSingle = () => getLocalStorageWidthUser('isOpenSinglePrice_') === 'true'

const placesNow = () => ({
  price: ServerConfig.pricePrecision,
  quantity: ServerConfig.quantityPrecision,
})

const summed = (item: ImportItem): ImportItem => ({
  ...item,
  ...itemSums(item.goodsList, placesNow()),
})

/** A price that the user may not see is not there: then the row keeps the paper's. */
function atStoredPrice(row: ImportRow): ImportRow {
  if (!row.related || (!row.isNew && !isSet(row.factoryPrice))) return row
  return { ...row, price: row.factoryPrice || 0 }
}

/** The goods items of a paper, with all that can be done to them in the list. */
export function useImportItems(road: Road, paper: ThirdPartyImport, lists: CompanyLists) {
  const relationType = shallowRef<RelationType>('goodsName')
  const items = shallowRef<readonly ImportItem[]>([])
  const series = useGoodsSnSeries(road.goodsSnPath)

  const grouping = (readsSpecs = road.readsSpecs) => ({
    ...{ relationType: relationType.value, lists, readsSpecs },
    skuPriceEnable: isOpenSingle(),
  })

  function change(key: string, edit: (item: ImportItem) => ImportItem): void {
    items.value = items.value.map((item) => (item.key === key ? summed(edit(item)) : item))
  }

  /** New goods that lack nothing but a number get one, and are ready to be bought. */
  async function numberNewGoods(): Promise<void> {
    const waiting = items.value.filter((item) => lacksOnlyNumber(item) && !item.goodsSn)
    const goodsSns = await series.generateMultipleGoodsSn(waiting.length)
    waiting.forEach(({ key }, place) => {
      change(key, (item) =>
        lacksOnlyNumber(item) ? withNewNumber(item, goodsSns[place] ?? '') : item,
      )
    })
  }

  async function matchGoods(): Promise<void> {
    const sought = { items: items.value, relationType: relationType.value }
    try {
      const found = await aiQueryGoodsList(road.queryOf({ ...sought, bindAttrs: paper.bindAttrs }))
      const taken = new Set<MatchedGoods>()
      items.value = items.value.map((item) => {
        const free = found.filter((goods) => !taken.has(goods))
        const goods = road.findGoods(item, free, relationType.value)
        if (!goods) return item
        taken.add(goods)
        return summed(linkGoods(item, goods, GOODS_RELATION_TYPE.auto, road))
      })
    } catch (error) {
      reportFailure(error)
    }
    await numberNewGoods()
  }

  /** Begins anew from the paper: whatever was entered is gone. */
  function readPaper(): Promise<void> {
    items.value = getGoodsListByRule(road.rowsOf(paper), grouping())
    series.restart()
    return matchGoods()
  }

  const asOnPaper = (item: ImportItem, readsSpecs = road.readsSpecs) =>
    refreshGetResultGoodsByKey(road.rowsOf(paper), item.key, grouping(readsSpecs)) ?? item

  const linkByHand = (key: string, goods: MatchedGoods) =>
    change(key, (item) => linkGoods(asOnPaper(item), goods, GOODS_RELATION_TYPE.manual, road))

  async function unlink(key: string): Promise<void> {
    change(key, (item) => asOnPaper(item))
    await numberNewGoods()
  }

  const changeRow = (item: ImportItem, row: ImportRow, changes: Partial<ImportRow>) =>
    change(item.key, (current) => ({
      ...current,
      goodsList: current.goodsList.map((one) => (one === row ? { ...row, ...changes } : one)),
    }))

  const setQuantity = (item: ImportItem, row: ImportRow, quantity: number) =>
    changeRow(item, row, { quantity })

  /** What is paid for a new SKU is what its record will say. */
  function setPrice(item: ImportItem, row: ImportRow, price: number | undefined): void {
    const isNewSku = row.isNew && row.related
    const paid = price ?? ''
    changeRow(item, row, { price: paid, ...(isNewSku && { factoryPrice: paid }) })
    if (!isNewSku) return
    change(item.key, (current) => ({
      ...current,
      skuList: current.skuList.map((sku) =>
        sku.isNew && isSameSku(sku, row) ? { ...sku, factoryPrice: paid } : sku,
      ),
    }))
  }

  async function toggleRow(item: ImportItem, row: ImportRow): Promise<void> {
    if (row.isNew && !row.related && !row.checked) {
      return showAlert('新商品需要维护商品信息后才可选择导入，请点击下方修改信息进行设置', {
        button: '确认',
      })
    }
    changeRow(item, row, { checked: !row.checked })
    change(item.key, (current) => ({
      ...current,
      checked: current.goodsList.some(({ checked }) => checked),
    }))
  }

  /** Taking an item out takes its rows out. Taking it in again leaves the choice of rows to her. */
  const toggleItem = ({ key }: ImportItem) =>
    change(key, (item) => ({
      ...item,
      checked: !item.checked,
      goodsList: item.checked
        ? item.goodsList.map((row) => ({ ...row, checked: false }))
        : item.goodsList,
    }))

  /** What an editor made of the item. */
  const takeEdited = (edited: ImportItem) =>
    change(edited.key, () => ({
      ...edited,
      checked: edited.goodsList.length > 0,
      goodsList: road.takesStoredPrice ? edited.goodsList.map(atStoredPrice) : edited.goodsList,
    }))

  /** Whether another chosen goods item of the import has a SKU with this number. */
  const goodsSnIsRepeat = (goodsSn: string, { key }: ImportItem) =>
    items.value.some(
      (item) =>
        item.checked && item.key !== key && item.skuList.some((sku) => sku.goodsSn === goodsSn),
    )

  return {
    ...{ items, relationType, places: computed(placesNow) },
    ...{ readPaper, change, linkByHand, unlink, asOnPaper, takeEdited, goodsSnIsRepeat },
    ...{ setQuantity, setPrice, toggleRow, toggleItem },
    generateMultipleGoodsSn: series.generateMultipleGoodsSn,
    /** What the company has stored of the item. */
    keepStored: (key: string, goods: MatchedGoods) => change(key, (item) => asStored(item, goods)),
  }
}

export type ImportItems = ReturnType<typeof useImportItems>
