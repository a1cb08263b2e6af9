import { getAllBlandList, getCategoryList, getUnits } from '@/domain/goods/api/dictionaries'
import { getUnitRelations } from '@/domain/goods/api/goods'
import type { SkuOption } from '@/domain/goods/types/list'
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import type { GoodsUpdateRequest, NewGoodsRequest, SentGoods } from './recordTypes'
import type { GoodsQuery } from './roads'
import type { AiGoodsMatchRule } from './rules/matchRules'
import type { CompanyLists, GoodsOption, MatchedGoods } from './types'

interface SentSpecs {
  propertyDTOList: CompanyLists['specs']
  propertyValueDTOList: CompanyLists['specValues']
}

export async function getPropertyListAndValue(): Promise<
  Pick<CompanyLists, 'specs' | 'specValues'>
> {
  const path = '/admin/inner/goods/property/getPropertyListAndValue.ac'
  const reply = await diraServices.post<Envelope<Sent<SentSpecs> | null>>(path, {})
  const { propertyDTOList, propertyValueDTOList } =
    (reply.statusCode === 1 && reply.object) || ({} as Sent<SentSpecs>)
  return {
    specs: (propertyDTOList ?? []).map(({ id, name }) => ({ id: id ?? 0, name: name ?? '' })),
    specValues: (propertyValueDTOList ?? []).map(({ id, name, propertyId }) => ({
      ...{ id: id ?? 0, name: name ?? '', propertyId: propertyId ?? 0 },
    })),
  }
}

export async function getCompanyLists(): Promise<CompanyLists> {
  const [units, specs, categories, brands] = await Promise.all([
    getUnits(),
    getPropertyListAndValue(),
    getCategoryList(),
    getAllBlandList(),
  ])
  return { units, ...specs, categories, brands }
}

const toOption = (sent: Sent<SkuOption>): GoodsOption => ({
  ...{ goodId: sent.goodId ?? 0, goodsSn: sent.goodsSn ?? '', barCode: sent.barCode ?? '' },
  ...{ unitId: Number(sent.unitId ?? 0), unitName: sent.unitName ?? '' },
  idUnitId: sent.idUnitId ?? `${sent.goodId}_${sent.unitId ?? 0}`,
  main: Number(sent.main ?? 1) === 1 ? 1 : 0,
  rate: Number(sent.rate ?? 1),
  isOnSale: Number(sent.isOnSale ?? 1) === 1 ? 1 : 0,
  skuEnable: Number(sent.skuEnable) === 1 ? 1 : 0,
  serialnoEnable: Number(sent.serialnoEnable) === 1 ? 1 : 0,
  skuProperty: sent.skuProperty ?? '',
  factoryPrice: sent.factoryPrice ?? '',
  tradePrice: sent.tradePrice ?? '',
  lowestTradePrice: sent.lowestTradePrice ?? '',
})

const toMatchedGoods = (sent: Sent<SentGoods>): MatchedGoods => ({
  spuId: sent.spuId ?? 0,
  name: sent.name ?? '',
  imgUrl: sent.imgUrl ?? '',
  isOnSale: Number(sent.isOnSale) === 1 ? 1 : 0,
  skuPriceEnable: Number(sent.skuPriceEnable) === 1,
  optionList: (sent.optionList ?? []).map(toOption),
  goodsUnitRelatedList: (sent.goodsUnitRelatedList ?? []).flatMap((relation) => {
    const [unitFrom, unitTo, rate] = [relation.unitFrom, relation.unitTo, relation.rate].map(Number)
    return unitFrom && unitTo && rate ? { unitFrom, unitTo, rate } : []
  }),
})

/** The company's goods that the query may mean, without those that are no longer sold. */
export async function aiQueryGoodsList(query: GoodsQuery): Promise<MatchedGoods[]> {
  const path = '/admin/inner/v2/goods/aiQueryGoodsList.ac'
  const reply = await diraServices.post<Envelope<Sent<SentGoods>[] | null>>(path, query)
  return (accepted(reply) ?? []).map(toMatchedGoods).filter(({ isOnSale }) => isOnSale)
}

/** A goods item that the user has picked. `skuPriceEnable` stands in where the reply does not tell. */
export async function getSpuGoodsDetails(
  { spuId, name, imgUrl }: Pick<MatchedGoods, 'spuId' | 'name' | 'imgUrl'>,
  skuPriceEnable: boolean,
): Promise<MatchedGoods | undefined> {
  type Reply = Envelope<Sent<{
    skuSelectVOList: { optionList: SkuOption[] }
    spuVo: { skuPriceEnable: number }
  }> | null>
  const params = { clientId: 0, isOnSale: 0, storehouseId: -1, spuId }
  const reply = await diraServices.get<Reply>('/admin/inner/goods/getSpuDetail.ac', { params })
  const optionList = (reply.object?.skuSelectVOList?.optionList ?? []).map(toOption)
  if (optionList.length === 0) return undefined
  const main = optionList.find((option) => option.main)
  if (!main) {
    throw new RequestError('refused', {
      message: '选择的商品没有主单位信息，请确定商品数据是否正确',
    })
  }
  const spuVo = reply.object?.spuVo
  return {
    ...{ spuId, name, imgUrl, isOnSale: 1, optionList },
    skuPriceEnable: spuVo ? Number(spuVo.skuPriceEnable) === 1 : skuPriceEnable,
    goodsUnitRelatedList: await getUnitRelations(main.goodsSn),
  }
}

/** Goods numbers that nobody has, going on from the mark `nextNumber` of the last answer. */
export async function generateGoodsSns(path: string, amount: number, nextNumber: number) {
  type Reply = Envelope<Sent<{ nextNumber: number; goodSns: string[] }> | null>
  const reply = await diraServices.post<Reply>(path, undefined, { params: { amount, nextNumber } })
  const { goodSns, nextNumber: next } = accepted(reply) ?? {}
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
  const reply = await diraServices.post<Envelope<Sent<Entry>[] | null>>(path, undefined, {
    params: { amount, nextBarcode },
  })
  const entries = accepted(reply) ?? []
  const isOff = Number(entries[0]?.barcodeConfig?.status) !== 1
  return {
    isOff,
    codes: isOff ? [] : entries.flatMap((entry) => entry.nextBarcode || []),
    next: isOff ? nextBarcode : (entries[entries.length - 1]?.nextBarcode ?? ''),
  }
}

type SavedGoods = Envelope<Sent<SentGoods> | null>

/** Gives the new goods item with its ids. */
export const insertGoods = async (goods: NewGoodsRequest, ticket: SaveTicket) =>
  toMatchedGoods(
    accepted(
      await diraServices.post<SavedGoods>('/admin/inner/v2/goods/aiInsertGoods.ac', goods, {
        ticket,
      }),
    ) ?? {},
  )

/** Adds what the import has brought to a goods item, and gives it as it is then. */
export const updateGoods = async (goods: GoodsUpdateRequest, ticket: SaveTicket) =>
  toMatchedGoods(
    accepted(
      await diraServices.post<SavedGoods>('/admin/inner/v2/goods/aiUpdateGoods.ac', goods, {
        ticket,
      }),
    ) ?? {},
  )

/** None where they cannot be had: the user then binds the columns herself. */
export async function getMatchRules(fieldNameList: string[]): Promise<AiGoodsMatchRule[]> {
  const reply = await diraServices.post<Envelope<Sent<AiGoodsMatchRule>[] | null>>(
    '/admin/inner/aiGoodsMatchRule/queryList.ac',
    { fieldNameList },
    { ignoreError: true },
  )
  const rules = (reply.statusCode === 1 && reply.object) || []
  return rules.map((sent) => ({
    ...{ fieldName: sent.fieldName ?? '', bindFieldName: sent.bindFieldName ?? '' },
    separatorType: sent.separatorType ?? undefined,
    customSeparator: sent.customSeparator ?? undefined,
    innerSeparatorType: sent.innerSeparatorType ?? undefined,
    innerCustomSeparator: sent.innerCustomSeparator ?? undefined,
  }))
}

export const saveMatchRules = (rules: AiGoodsMatchRule[]) =>
  diraServices.post<Envelope>('/admin/inner/aiGoodsMatchRule/saveOrUpdateBatch.ac', rules)
