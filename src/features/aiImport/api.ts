/*
 * Sends the import's requests to the server and turns loosely filled replies into the strict types
 * the import works with. Goods from a search, a detail request or a save all pass through toOption
 * and withKnownUnits, so a missing SKU field gets the same default wherever the item came from.
 * Searches, saves and the number generators unwrap their replies with accepted, while the spec
 * lists and match rules fall back to empty lists. Nothing is remembered here between calls:
 * whoever generates numbers keeps the returned `next` and hands it in again.
 */
import { getAllBlandList, getCategoryList, getUnits } from '@/domain/goods/api/dictionaries'
import { getUnitRelations } from '@/domain/goods/api/goods'
import type { SkuOption } from '@/domain/goods/types/list'
import type { Unit } from '@/domain/goods/types/units'
import {
  accepted,
  diraServices,
  type Envelope,
  isRequestFailure,
  RequestError,
  type SaveTicket,
  unlessFailed,
} from '@/foundation/core/http'
import { withIds } from '@/foundation/core/http/identified'
import type { Sent } from '@/foundation/core/http/sent'
import type { GoodsUpdateRequest, NewGoodsRequest, SentGoods } from './recordTypes'
import type { GoodsQuery } from './roads'
import type { AiGoodsMatchRule } from './rules/matchRules'
import { withKnownUnits } from './rules/itemUnits'
import type { CompanyLists, FoundGoods, GoodsOption, MatchedGoods } from './types'

/**
 * A status other than 1 gives two empty lists instead of an error, so the import goes on without
 * known specs.
 */
export async function getPropertyListAndValue(): Promise<
  Pick<CompanyLists, 'specs' | 'specValues'>
> {
  const path = '/admin/inner/goods/property/getPropertyListAndValue.ac'
  const reply = await diraServices.post<
    Envelope<{
      propertyDTOList: CompanyLists['specs']
      propertyValueDTOList: CompanyLists['specValues']
    }>
  >(path, {})
  const sent = reply.statusCode === 1 ? reply.object : undefined
  // A value without its own id or its spec's id is dropped, as it could not be tied to a spec. One
  // that lacks only a name stays, with an empty name.
  return {
    specs: withIds(sent?.propertyDTOList),
    specValues: (sent?.propertyValueDTOList ?? []).flatMap(({ id, name, propertyId }) =>
      id && propertyId ? { id, name: name ?? '', propertyId } : [],
    ),
  }
}

/**
 * The four requests run side by side, and one that rejects makes the whole call reject.
 */
export async function getCompanyLists(): Promise<CompanyLists> {
  const [units, specs, categories, brands] = await Promise.all([
    getUnits(),
    getPropertyListAndValue(),
    getCategoryList(),
    getAllBlandList(),
  ])
  return { units, ...specs, categories, brands }
}

/**
 * Number() lets 1 and "1" both count as yes; whatever else comes, even text that is no number,
 * becomes 0.
 */
const toFlag = (sent: number) => (Number(sent) === 1 ? 1 : 0)

/** Only a clear no says that goods are stopped or have no specs. */
const toOption = (sent: Sent<SkuOption>): GoodsOption => ({
  goodId: sent.goodId ?? undefined,
  goodsSn: sent.goodsSn ?? '',
  barCode: sent.barCode ?? '',
  unitId: Number(sent.unitId ?? 0),
  unitName: sent.unitName ?? '',
  idUnitId: String(sent.idUnitId ?? `${sent.goodsSn}_${sent.unitId ?? 0}`),
  main: sent.main == null ? undefined : toFlag(sent.main),
  rate: sent.rate ?? '',
  isOnSale: toFlag(sent.isOnSale ?? 1),
  skuEnable: toFlag(sent.skuEnable ?? 1),
  skuProperty: sent.skuProperty ?? '',
  factoryPrice: sent.factoryPrice ?? '',
  tradePrice: sent.tradePrice ?? '',
  lowestTradePrice: sent.lowestTradePrice ?? '',
})

/** SKUs share the prices of their unit only where that is known. */
function toMatchedGoods(spuId: number, sent: Sent<SentGoods>, units: Unit[]): MatchedGoods {
  // Replies may hold these figures as text or leave them out. A rate of "12" becomes 12, while a
  // missing or zero unit or rate drops the whole relation, so later arithmetic never meets NaN or
  // a zero rate.
  const relations = (sent.goodsUnitRelatedList ?? []).flatMap((relation) => {
    const [unitFrom, unitTo, rate] = [relation.unitFrom, relation.unitTo, relation.rate].map(Number)
    return unitFrom && unitTo && rate ? { unitFrom, unitTo, rate } : []
  })
  return {
    spuId,
    name: sent.name ?? '',
    imgUrl: sent.imgUrl ?? '',
    skuPriceEnable: Number(sent.skuPriceEnable ?? 1) === 1,
    optionList: withKnownUnits((sent.optionList ?? []).map(toOption), relations, units),
    goodsUnitRelatedList: relations,
  }
}

/**
 * Unit names are an extra for the goods: if the list cannot be had, an empty one stands in and the
 * goods are still returned.
 */
const knownUnits = async () => (await unlessFailed(getUnits())) ?? []

/** The company's goods that the query may mean. */
export async function aiQueryGoodsList(query: GoodsQuery): Promise<FoundGoods[]> {
  const path = '/admin/inner/v2/goods/aiQueryGoodsList.ac'
  const reply = await diraServices.post<Envelope<SentGoods[]>>(path, query)
  const units = await knownUnits()
  // Items without a spuId are left out, since nothing could refer to them later. Here a missing
  // isOnSale counts as not on sale, unlike in toOption, where a missing flag of a SKU counts as on
  // sale.
  return (accepted(reply) ?? []).flatMap((sent) =>
    sent.spuId
      ? { ...toMatchedGoods(sent.spuId, sent, units), isOnSale: Number(sent.isOnSale) === 1 }
      : [],
  )
}

/** A goods item with all that an order needs. `skuPriceEnable` stands in where the reply does not tell. */
export async function getSpuGoodsDetails(
  { spuId, name, imgUrl }: Pick<MatchedGoods, 'spuId' | 'name' | 'imgUrl'>,
  skuPriceEnable: boolean,
): Promise<MatchedGoods | undefined> {
  type Reply = Envelope<{
    skuSelectVOList: { optionList: SkuOption[] }
    spuVo: { skuPriceEnable: number }
  }>
  const params = { clientId: 0, isOnSale: 0, storehouseId: -1, spuId }
  const reply = await diraServices.get<Reply>('/admin/inner/goods/getSpuDetail.ac', { params })
  const optionList = (reply.object?.skuSelectVOList?.optionList ?? []).map(toOption)
  // An empty SKU list gives undefined, which callers must tell apart from the error below for SKUs
  // that lack a main unit.
  if (optionList.length === 0) return undefined
  // toOption has made `main` 1, 0 or undefined, so this finds the first SKU that is clearly
  // marked.
  const main = optionList.find((option) => option.main)
  if (!main) {
    throw new RequestError('refused', {
      message: '选择的商品没有主单位信息，请确定商品数据是否正确',
    })
  }
  // The relations are asked for by the main SKU's number, which is why the main SKU has to be
  // found first.
  const goodsUnitRelatedList = await getUnitRelations(main.goodsSn)
  return {
    spuId,
    name,
    imgUrl,
    goodsUnitRelatedList,
    skuPriceEnable: Number(reply.object?.spuVo?.skuPriceEnable ?? skuPriceEnable) === 1,
    optionList: withKnownUnits(optionList, goodsUnitRelatedList, await knownUnits()),
  }
}

/** A reply may leave out by what an order names the SKUs. Gives nothing where they cannot be had. */
export async function withSkuIds(goods: MatchedGoods): Promise<MatchedGoods | undefined> {
  // The length is checked as well because every() is true for an empty list, which would pass
  // goods without SKUs as complete.
  const hasIds = goods.optionList.length > 0 && goods.optionList.every(({ goodId }) => goodId)
  if (hasIds) return goods
  try {
    return await getSpuGoodsDetails(goods, goods.skuPriceEnable)
  } catch (error) {
    // Only request failures become undefined; a programming error still surfaces.
    if (!isRequestFailure(error)) throw error
    return undefined
  }
}

/** Goods numbers that nobody has, going on from the mark `nextNumber` of the last answer. */
export async function generateGoodsSns(path: string, amount: number, nextNumber: number) {
  type Reply = Envelope<{ nextNumber: number; goodSns: string[] }>
  const reply = await diraServices.post<Reply>(path, undefined, { params: { amount, nextNumber } })
  const { goodSns, nextNumber: next } = accepted(reply) ?? {}
  // Null numbers are filtered out, so `codes` can be shorter than `amount`. Without a new mark in
  // the reply the old one is returned, and the caller can always pass `next` on.
  return {
    codes: (goodSns ?? []).filter((goodsSn) => goodsSn != null),
    next: next ?? nextNumber,
  }
}

/**
 * Barcodes that go on from the last one that was given, `nextBarcode`. Only the first entry tells
 * whether the company has them given at all.
 */
export async function generateBarCodes(path: string, amount: number, nextBarcode: string) {
  type Entry = { nextBarcode: string; barcodeConfig: { status: number } }
  const reply = await diraServices.post<Envelope<Entry[]>>(path, undefined, {
    params: { amount, nextBarcode },
  })
  const entries = accepted(reply) ?? []
  // An empty answer has no first entry, so its status becomes NaN and the company counts as having
  // barcodes off.
  const isOff = Number(entries[0]?.barcodeConfig?.status) !== 1
  // While off, the caller's mark comes back untouched. While on, the last entry sets it: entries
  // "100" and "101" give both codes and `next` "101". No caller may count on getting `amount`
  // codes, as empty ones are skipped.
  return {
    isOff,
    codes: isOff ? [] : entries.flatMap((entry) => entry.nextBarcode || []),
    next: isOff ? nextBarcode : (entries[entries.length - 1]?.nextBarcode ?? ''),
  }
}

/** Gives the stored goods item. Without its ids it could not be ordered. */
async function saveGoods(action: string, goods: object, ticket: SaveTicket): Promise<MatchedGoods> {
  // `action` is the last part of the path, so inserting and updating share the ticket handling and
  // the check of the reply.
  const path = `/admin/inner/v2/goods/${action}.ac`
  const reply = await diraServices.post<Envelope<SentGoods>>(path, goods, { ticket })
  const saved = accepted(reply)
  if (!saved?.spuId) throw new RequestError('badReply')
  return toMatchedGoods(saved.spuId, saved, await knownUnits())
}

export const insertGoods = (goods: NewGoodsRequest, ticket: SaveTicket) =>
  saveGoods('aiInsertGoods', goods, ticket)

/** Adds what the import has brought to a goods item. */
export const updateGoods = (goods: GoodsUpdateRequest, ticket: SaveTicket) =>
  saveGoods('aiUpdateGoods', goods, ticket)

/** None where they cannot be had: the user then binds the columns herself. */
export async function getMatchRules(fieldNameList: string[]): Promise<AiGoodsMatchRule[]> {
  // ignoreError goes with the fallback below: missing rules are no reason to interrupt the user.
  const reply = await diraServices.post<Envelope<AiGoodsMatchRule[]>>(
    '/admin/inner/aiGoodsMatchRule/queryList.ac',
    { fieldNameList },
    { ignoreError: true },
  )
  const rules = (reply.statusCode === 1 && reply.object) || []
  // Null separators become undefined, the one form of "not set" that the rules use.
  return rules.map((sent) => ({
    fieldName: sent.fieldName ?? '',
    bindFieldName: sent.bindFieldName ?? '',
    separatorType: sent.separatorType ?? undefined,
    customSeparator: sent.customSeparator ?? undefined,
    innerSeparatorType: sent.innerSeparatorType ?? undefined,
    innerCustomSeparator: sent.innerCustomSeparator ?? undefined,
  }))
}

/**
 * The envelope is returned without going through accepted, so the outcome is the caller's to read.
 */
export const saveMatchRules = (rules: AiGoodsMatchRule[]) =>
  diraServices.post<Envelope>('/admin/inner/aiGoodsMatchRule/saveOrUpdateBatch.ac', rules)
