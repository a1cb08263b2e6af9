import { wasOpenSingle } from '@/domain/goods/goodsEdit/devicePreferences'
import { computed, shallowRef } from 'vue'
import { checkBarCodeDuplicate } from '@/domain/goods/api/codes'
import { isSet } from '@/domain/goods/rules/unitPrices'
import { chunkArray } from '@/foundation/core/collections/collections'
import { ifAccepted, unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { reportFailure, showAlert, toastShow } from '@/foundation/platform'
import { aiQueryGoodsList, getCompanyLists, withSkuIds } from '../api'
import type { Road } from '../roads'
import { itemSums } from '../rules/amounts'
import { withCodes, withPaperNumbers } from '../rules/codes'
import { pricedByRates, startEditing } from '../rules/editing/mainUnit'
import { withSkus } from '../rules/editing/rowLinks'
import { toBarCodeSummary } from '../rules/goodsRecords'
import { getGoodsListByRule, refreshGetResultGoodsByKey } from '../rules/grouping'
import { asStored, isSurelyNew, lacksOnlyNumber, linkGoods, withNewNumber } from '../rules/linking'
import {
  findQuantityFault,
  withBatchPrice,
  withBatchQuantity,
  withPrice,
  withRow,
} from '../rules/rowChanges'
import {
  type CompanyLists,
  type FoundGoods,
  GOODS_RELATION_TYPE,
  type ImportItem,
  type ImportRow,
  type ImportSku,
  type MatchedGoods,
  type RecognisedRow,
  type RelationType,
  type ThirdPartyImport,
} from '../types'
import { takeCodes, useNumberSeries } from './numberSeries'
import { mayChangePrice, seesGoodsPrices } from './priceRights'

/** A paper may name hundreds of goods. Asked for together, the last would run out of time unsent. */
const GOODS_AT_ONCE = 6

const placesNow = () => ({
  price: ServerConfig.pricePrecision,
  quantity: ServerConfig.quantityPrecision,
})

const summed = (item: ImportItem): ImportItem => ({
  ...item,
  ...itemSums(item.goodsList, placesNow()),
})

const withChoice = (item: ImportItem): ImportItem => ({
  ...item,
  checked: item.goodsList.some(({ checked }) => checked),
})

/** Rows that say all that a new SKU needs wait for nobody. */
const prepared = (item: ImportItem) => withChoice(startEditing(item))

/**
 * What was stored for each item of a paper. It may bear another name than on the paper, and is still
 * known when the paper is read anew after a save that was cut off.
 */
const storedGoods = new WeakMap<ThirdPartyImport, Map<string, MatchedGoods>>()

/** Those of the barcodes that the company's goods have by now. */
async function storedBarCodes(barCode: string[]): Promise<string[]> {
  if (barCode.length === 0) return []
  const sought = { skuBarCodeList: [{ goodsSn: '', barCode }], spuBarCode: '', spuId: null }
  const stored = ifAccepted(await checkBarCodeDuplicate(sought)) ?? []
  return stored.flatMap((one) => one.barCode ?? [])
}

/** The goods items of a paper, with all that can be done to them in the list. */
export function useImportItems(road: Road, paper: ThirdPartyImport, lists: CompanyLists) {
  /** Who neither sees what goods cost nor may change it buys as in any purchase, whatever is printed. */
  const rowsRead = () =>
    road.rowsOf(paper).map((row): RecognisedRow => {
      const isTold = seesGoodsPrices() || mayChangePrice(row)
      return isTold ? row : { ...row, price: '' }
    })
  const relationType = shallowRef<RelationType>('goodsName')
  const items = shallowRef<readonly ImportItem[]>([])
  const series = useNumberSeries(road)
  const companyLists = shallowRef(lists)
  /** After the user has added a unit, a brand or a spec value. The former lists do if that fails. */
  async function updateLists(): Promise<void> {
    companyLists.value = (await unlessFailed(getCompanyLists())) ?? companyLists.value
  }

  const grouping = (readsSpecs = road.readsSpecs) => ({
    relationType: relationType.value,
    lists: companyLists.value,
    readsSpecs,
    skuPriceEnable: wasOpenSingle.value,
  })

  function change(key: string, edit: (item: ImportItem) => ImportItem): void {
    items.value = items.value.map((item) => (item.key === key ? summed(edit(item)) : item))
  }

  /** New SKUs get the numbers and barcodes that the company has given to them. */
  async function giveCodes(waiting: readonly ImportItem[], isBatch = false): Promise<void> {
    const codes = await takeCodes(series, waiting, isBatch)
    items.value = items.value.map((item) => {
      const own = codes.get(item.key)
      return own ? summed(withCodes(item, own)) : item
    })
  }

  /** Whoever adds goods at the same time is given the same barcodes, and may have saved them first. */
  async function replaceTakenBarCodes(waiting: readonly ImportItem[]): Promise<void> {
    const { skuBarCodeList } = toBarCodeSummary(waiting, road.records)
    const barCodes = [
      ...skuBarCodeList.flatMap(({ barCode }) => barCode),
      ...waiting.map(({ spuBarCode }) => spuBarCode),
    ]
    const taken = await storedBarCodes(barCodes.filter(series.isGiven))
    if (taken.length === 0) return
    const keys = waiting.map(({ key }) => key)
    const isWaiting = ({ key }: ImportItem) => keys.includes(key)
    const bare = (sku: ImportSku) =>
      sku.isNew && taken.includes(sku.barCode) ? { ...sku, barCode: '' } : sku
    items.value = items.value.map((item) => {
      if (!isWaiting(item)) return item
      const spuBarCode = taken.includes(item.spuBarCode) ? '' : item.spuBarCode
      return { ...withSkus(item, item.skuList.map(bare)), spuBarCode }
    })
    await giveCodes(items.value.filter(isWaiting))
  }

  /** New goods that lack nothing but a number get one, and are ready to be bought. */
  async function numberNewGoods(newGoods: readonly ImportItem[]): Promise<void> {
    const waiting = newGoods.filter((item) => lacksOnlyNumber(item) && !item.goodsSn)
    const goodsSns = await series.generateMultipleGoodsSn(waiting.length)
    waiting.forEach(({ key }, place) => {
      change(key, (item) =>
        lacksOnlyNumber(item) ? withNewNumber(item, goodsSns[place] ?? '') : item,
      )
    })
  }

  /** The numbers of the company's goods that the paper may mean. */
  let foundNumbers: readonly string[] = []

  function completeNewGoods(found: readonly MatchedGoods[]): Promise<void> {
    const sureOnes = items.value.filter((item) => isSurelyNew(item, found, items.value))
    if (!road.completesInList) return numberNewGoods(sureOnes)
    foundNumbers = found.flatMap(({ optionList }) => optionList.map((sku) => sku.goodsSn))
    const taken = new Set(foundNumbers)
    items.value = items.value.map((item) => {
      if (item.goodsRelationType) return item
      const numbered = withPaperNumbers(sureOnes.includes(item) ? prepared(item) : item, taken)
      numbered.skuList.forEach(({ goodsSn }) => taken.add(goodsSn))
      return summed(numbered)
    })
    return giveCodes(
      items.value.filter(({ goodsRelationType }) => !goodsRelationType),
      true,
    )
  }

  /** Which of the goods that were found each item is. Stopped ones cannot be bought. */
  function chooseGoods(found: readonly FoundGoods[]): Map<string, MatchedGoods> {
    const taken = new Set(items.value.map(({ relationGoodsSpuId }) => relationGoodsSpuId))
    const chosen = new Map<string, MatchedGoods>()
    for (const item of items.value) {
      if (item.goodsRelationType) continue
      const free = found.filter(({ spuId, isOnSale }) => isOnSale && !taken.has(spuId))
      const goods = road.findGoods(item, free, relationType.value)
      if (!goods) continue
      taken.add(goods.spuId)
      chosen.set(item.key, goods)
    }
    return chosen
  }

  /** While it is not known what the company has, nothing on the paper is taken for new goods. */
  async function matchGoods(): Promise<void> {
    const sought = { items: items.value, relationType: relationType.value }
    const stored = storedGoods.get(paper) ?? new Map<string, MatchedGoods>()
    const link = (goodsOf: ReadonlyMap<string, MatchedGoods | undefined>) => {
      items.value = items.value.map((item) => {
        const goods = goodsOf.get(item.key)
        return goods ? summed(linkGoods(item, goods, GOODS_RELATION_TYPE.auto, road)) : item
      })
    }
    link(stored)
    try {
      const found = await aiQueryGoodsList(road.queryOf({ ...sought, bindAttrs: paper.bindAttrs }))
      for (const few of chunkArray([...chooseGoods(found)], GOODS_AT_ONCE)) {
        const whole = few.map(async ([key, goods]) => [key, await withSkuIds(goods)] as const)
        link(new Map(await Promise.all(whole)))
      }
      // Grouped in another way, the paper does not lead back to what a save that was cut off stored.
      await completeNewGoods([...found, ...stored.values()])
    } catch (error) {
      reportFailure(error)
    }
  }

  let asRead: readonly ImportItem[] = []

  /** Begins anew from the paper: whatever was entered is gone. */
  async function readPaper(): Promise<void> {
    items.value = getGoodsListByRule(rowsRead(), grouping())
    series.restart()
    await matchGoods()
    asRead = items.value
  }

  /** What the user has typed and pictured stays. */
  function asOnPaper(item: ImportItem, readsSpecs = road.readsSpecs): ImportItem {
    const onPaper = refreshGetResultGoodsByKey(rowsRead(), item.key, grouping(readsSpecs))
    if (!onPaper) return item
    const goodsList = onPaper.goodsList.map((row, place) => {
      const { quantity, price } = item.goodsList[place] ?? row
      return { ...row, quantity, price: isSet(price) ? price : row.price }
    })
    return { ...onPaper, goodsList, imgList: item.imgList }
  }

  /** The company's goods keep their pictures: those that were taken for new goods are not theirs. */
  const linkByHand = (key: string, goods: MatchedGoods) =>
    change(key, (item) => ({
      ...linkGoods(asOnPaper(item), goods, GOODS_RELATION_TYPE.manual, road),
      imgList: [],
    }))

  /** Changes what new goods consist of, and gives new SKUs their codes. */
  function complete(key: string, edit: (item: ImportItem) => ImportItem): Promise<void> {
    const others = items.value.filter((item) => item.key !== key).flatMap(({ skuList }) => skuList)
    const taken = new Set([...foundNumbers, ...others.map(({ goodsSn }) => goodsSn)])
    change(key, (item) => {
      const edited = withChoice(pricedByRates(item, edit(item), placesNow().price))
      return edited.goodsRelationType ? edited : withPaperNumbers(edited, taken)
    })
    return giveCodes(items.value.filter((item) => item.key === key))
  }

  function unlink(key: string): Promise<void> {
    if (road.completesInList) return complete(key, (item) => prepared(asOnPaper(item)))
    change(key, (item) => asOnPaper(item))
    return numberNewGoods(items.value.filter((item) => item.key === key))
  }

  function setQuantity(item: ImportItem, row: ImportRow, quantity: number): void {
    const fault = road.completesInList ? findQuantityFault(item, row, quantity) : undefined
    if (fault) return toastShow(fault)
    change(item.key, (current) => withRow(current, row, { quantity }))
  }

  const setPrice = (item: ImportItem, row: ImportRow, price: number | undefined) =>
    change(item.key, (current) => withPrice(current, [row], price ?? ''))

  function batchUpdateData({ key }: ImportItem, field: 'quantity' | 'price', typed: string): void {
    change(key, (item) => {
      if (field === 'price') return withBatchPrice(item, typed, placesNow())
      const { item: changed, fault } = withBatchQuantity(item, typed, placesNow())
      if (fault) toastShow(fault)
      return changed
    })
  }

  const askToComplete = () =>
    showAlert('新商品需要维护商品信息后才可选择导入，请点击下方修改信息进行设置', {
      button: '确认',
    })

  async function toggleRow(item: ImportItem, row: ImportRow): Promise<void> {
    if (row.isNew && !row.related && !row.checked) return askToComplete()
    change(item.key, (current) => {
      return withChoice(withRow(current, row, { checked: !row.checked }))
    })
  }

  /**
   * Taking an item out takes its rows out. Taking it in again leaves the choice of rows to her, but
   * for the road on which an item is only in with its rows.
   */
  async function toggleItem({ key, checked, goodsList }: ImportItem): Promise<void> {
    const takesRows = !checked && road.completesInList
    if (takesRows && !goodsList.some(({ related }) => related)) return askToComplete()
    change(key, (item) => ({
      ...item,
      checked: !checked,
      goodsList: item.goodsList.map((row) => ({
        ...row,
        checked: takesRows ? Boolean(row.related) : !checked && row.checked,
      })),
    }))
  }

  /** A new SKU's purchase price was typed there, or printed; a stored one has its record's. */
  function asEdited(row: ImportRow): ImportRow {
    if (!row.related) return row
    if (row.isNew) return { ...row, price: row.factoryPrice }
    return road.takesStoredPrice(row) ? { ...row, price: '' } : row
  }

  /** What an editor made of the item. */
  function takeEdited(edited: ImportItem): void {
    const goodsList = road.completesInList ? edited.goodsList : edited.goodsList.map(asEdited)
    const taken = { ...edited, checked: goodsList.length > 0, goodsList }
    change(edited.key, () => (road.completesInList ? withChoice(taken) : taken))
    if (road.completesInList) void giveCodes([edited])
  }

  /** Whether another chosen goods item of the import has a SKU with this number. */
  const goodsSnIsRepeat = (goodsSn: string, { key }: ImportItem) =>
    items.value.some(
      (item) =>
        item.checked && item.key !== key && item.skuList.some((sku) => sku.goodsSn === goodsSn),
    )

  return {
    items,
    relationType,
    places: computed(placesNow),
    /** Whether the user has changed anything since the paper was read. */
    isChanged: () => items.value !== asRead,
    readPaper,
    change,
    complete,
    linkByHand,
    unlink,
    asOnPaper,
    takeEdited,
    goodsSnIsRepeat,
    replaceTakenBarCodes,
    setQuantity,
    setPrice,
    batchUpdateData,
    toggleRow,
    toggleItem,
    updateLists,
    generateMultipleGoodsSn: series.generateMultipleGoodsSn,
    /** What the company has stored of the item. */
    keepStored(key: string, goods: MatchedGoods): void {
      storedGoods.set(paper, (storedGoods.get(paper) ?? new Map()).set(key, goods))
      change(key, (item) => asStored(item, goods))
    },
  }
}

export type ImportItems = ReturnType<typeof useImportItems>
