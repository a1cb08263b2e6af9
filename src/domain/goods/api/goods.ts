import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
} from '@/foundation/core/http'
import type {
  CustomAttribute,
  GoodsSpuInfo,
  GoodsUnit,
  GoodsVO,
  SkuDetail,
  SkuItem,
  SpuDetail,
  UnitRelation,
} from '../types'

/** A goods item with all its SKUs, named by its own id or by the id of one of them. */
export async function getSpuDetail(params: { spuId?: number; goodsId?: number }) {
  const path = '/admin/inner/v2/goods/getSpuDetail.ac'
  return accepted(await diraServices.get<Envelope<SpuDetail>>(path, { params }))
}

export async function getSkuDetail(id: number, isShowLastFactoryPrice?: 1): Promise<SkuDetail> {
  const reply = await diraServices.post<SkuDetail | { goodsVO: null; content: string }>(
    '/admin/inner/goods/getGoodsSkuJsonById.ac',
    undefined,
    { params: { id, isShowLastFactoryPrice } },
  )
  if (reply.goodsVO) return reply
  throw new RequestError('refused', { status: 200, body: reply })
}

/** The name of the goods that has this number, if any has. */
export async function findGoodsSnHolder(goodsSn: string): Promise<string | undefined> {
  const reply = await diraServices.get<Partial<GoodsVO> | undefined>(
    '/admin/inner/goods/goodsGetJsonBySn.ac',
    { params: { goodsSn }, ignoreError: true },
  )
  return reply?.name
}

/** Inserts a goods item that has no id yet, else updates it. Gives its SKUs with their ids. */
export async function saveGoods(info: GoodsSpuInfo, ticket: SaveTicket) {
  const path = info.id ? '/admin/inner/v2/goods/spuUpdate.ac' : '/admin/inner/v2/goods/spuInsert.ac'
  const options = { ticket, ignoreError: true }
  return accepted(await diraServices.post<Envelope<SkuItem[]>>(path, info, options))
}

/** The whole reply, because a refusal tells in `object` what holds the goods. */
export function deleteSpu(id: number, ticket: SaveTicket) {
  const path = '/admin/inner/v2/goods/spuDelete.ac'
  return diraServices.post<Envelope<number | undefined>>(path, undefined, {
    params: { id },
    ticket,
  })
}

export async function disableSku(id: number): Promise<void> {
  const path = '/admin/inner/goods/goodsDisenable.ac'
  accepted(await diraServices.post<Envelope>(path, undefined, { params: { id } }))
}

export async function disableSkus(skus: { id: number; goodsSn: string }[]): Promise<void> {
  const form = { goodsList: JSON.stringify(skus) }
  accepted(await diraServices.postEncode<Envelope>('/admin/inner/goods/batchDisableGoods.ac', form))
}

export async function isExistGoodsStored(goodsSn: string): Promise<boolean> {
  const reply = await diraServices.post<Envelope<{ isExistGoodsStored: number } | undefined>>(
    '/admin/inner/goods/isExistGoodsStored.ac',
    { goodsSn },
  )
  return reply.statusCode === 1 && reply.object?.isExistGoodsStored === 1
}

export async function mayChangeHomeTextileType(spuId: number): Promise<boolean> {
  const reply = await diraServices.get<Envelope<boolean>>(
    '/admin/inner/goods/checkIsAllowChangeForGoodsHomeTextileType.ac',
    { params: { spuId } },
  )
  return reply.statusCode !== 1 || reply.object
}

export async function getCustomAttributes(): Promise<CustomAttribute[]> {
  const path = '/admin/inner/goodsattribute/queryListEnable.ac'
  const reply = await diraServices.get<Envelope<CustomAttribute[] | undefined>>(path)
  return accepted(reply, '获取自定义属性失败') ?? []
}

export async function getGoodsUnits(goodsId: number) {
  const path = '/admin/inner/goods/unit/mianDeputy/getGoodsUnit.ac'
  return accepted(await diraServices.postEncode<Envelope<GoodsUnit[]>>(path, { goodsId }))
}

export async function getUnitRelations(goodsSn: string) {
  const path = '/admin/inner/goods/unit/related/getAllGoodsUnitRelated.ac'
  return accepted(await diraServices.postEncode<Envelope<UnitRelation[]>>(path, { goodsSn }))
}

/** `id` is that of the goods' unit record. */
export async function isUnitFreeOfBusiness(id: number): Promise<boolean> {
  const path = '/admin/inner/goods/unit/mianDeputy/checkIsDeleteGoodsUnit.ac'
  return (await diraServices.postEncode<Envelope>(path, { id })).statusCode === 1
}

export async function hasUnfinishedBusiness(goodsSn: string): Promise<boolean> {
  const path = '/admin/inner/goods/unit/mianDeputy/checkUnfinishedBusinessForMainUnit.ac'
  const options = { params: { goodsSn }, ignoreError: true }
  return (await diraServices.post<Envelope>(path, undefined, options)).statusCode !== 1
}

/** Of the goods item to which the unit record `id` belongs. */
export async function hasStockOrBusiness(id: number): Promise<boolean> {
  const reply = await diraServices.post<
    Envelope<{ hasBusinessDataForAnyGoodsSns: boolean; hasStoredData: boolean }>
  >('/admin/inner/goods/unit/mianDeputy/checkGoodsUnit.ac', undefined, {
    params: { id },
    ignoreError: true,
  })
  const { hasBusinessDataForAnyGoodsSns, hasStoredData } = accepted(reply)
  return hasBusinessDataForAnyGoodsSns || hasStoredData
}
