import { figure, toGoodsUnit, toSkuDetail, toSpuDetail } from './records'
import type { SkuReply, SpuReply } from '../types/wire'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type {
  CustomAttribute,
  GoodModel,
  GoodsSpuInfo,
  GoodsVO,
  ListedAttribute,
  SkuDetail,
  SkuItem,
} from '../types'
import type { GoodsUnit, UnitRelation } from '../types/units'

/** A goods item with all its SKUs, named by its own id or by the id of one of them. */
export async function getSpuDetail(params: { spuId?: number; goodsId?: number }) {
  const path = '/admin/inner/v2/goods/getSpuDetail.ac'
  return toSpuDetail(accepted(await diraServices.get<Envelope<SpuReply>>(path, { params })) ?? {})
}

export async function getSkuDetail(id: number, isShowLastFactoryPrice?: 1): Promise<SkuDetail> {
  const reply = await diraServices.post<SkuReply>(
    '/admin/inner/goods/getGoodsSkuJsonById.ac',
    undefined,
    { params: { id, isShowLastFactoryPrice } },
  )
  const sku = toSkuDetail(reply)
  if (sku) return sku
  throw new RequestError('refused', { status: 200, body: reply, message: '商品信息获取失败' })
}

/** The name of the goods that has this number, if any has. */
export async function findGoodsSnHolder(goodsSn: string): Promise<string | undefined> {
  const reply = await diraServices.get<GoodsVO>('/admin/inner/goods/goodsGetJsonBySn.ac', {
    params: { goodsSn },
    ignoreError: true,
  })
  return reply.name ?? undefined
}

/** Its first SKU as it was saved. The reply brings the ids of a new one. */
export function toSavedSku(info: GoodsSpuInfo, reply: Sent<Envelope<SkuItem[]>>) {
  const [sent] = info.goodsSkuInsertDTOList
  return sent && filled<GoodModel>(sent.goodModel, accepted(reply)?.[0]?.goodModel)
}

/** Inserts a goods item that has no id yet, else updates it. */
export async function saveGoods(info: GoodsSpuInfo, ticket: SaveTicket) {
  const path = info.id ? '/admin/inner/v2/goods/spuUpdate.ac' : '/admin/inner/v2/goods/spuInsert.ac'
  const options = { ticket, ignoreError: true }
  return toSavedSku(info, await diraServices.post<Envelope<SkuItem[]>>(path, info, options))
}

/** The whole reply, because a refusal tells in `object` what holds the goods. */
export function deleteSpu(id: number, ticket: SaveTicket) {
  const path = '/admin/inner/v2/goods/spuDelete.ac'
  return diraServices.post<Envelope<number>>(path, undefined, { params: { id }, ticket })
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
  const reply = await diraServices.post<Envelope<{ isExistGoodsStored: number }>>(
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
  return reply.statusCode !== 1 || reply.object !== false
}

export async function getCustomAttributes(
  failure = '获取自定义属性失败',
): Promise<CustomAttribute[]> {
  const path = '/admin/inner/goodsattribute/queryListEnable.ac'
  const reply = await diraServices.get<Envelope<CustomAttribute[]>>(path)
  const blank = { id: 0, name: '', columnName: '', type: 1, options: [] }
  const attributes = accepted(reply, failure) ?? []
  return attributes.map((sent) => filled<CustomAttribute>(blank, sent))
}

/** Those that are no longer in use too. */
export async function getGoodsAttributes(): Promise<ListedAttribute[]> {
  const reply = await diraServices.post<RowsPage<ListedAttribute>>(
    '/admin/inner/goodsattribute/queryList.ac',
    {},
  )
  const blank = { name: '', columnName: '', state: 0 }
  return pageOf(unlessRefused(reply), (sent) => filled<ListedAttribute>(blank, sent)).rows
}

export async function getGoodsUnits(goodsId: number): Promise<GoodsUnit[]> {
  const path = '/admin/inner/goods/unit/mianDeputy/getGoodsUnit.ac'
  const reply = await diraServices.postEncode<Envelope<GoodsUnit[]>>(path, { goodsId })
  return (reply.object ?? []).map(toGoodsUnit)
}

/** None for goods that were stored without: their units convert straight to the main unit. */
export async function getUnitRelations(goodsSn: string): Promise<UnitRelation[]> {
  const path = '/admin/inner/goods/unit/related/getAllGoodsUnitRelated.ac'
  const reply = await diraServices.postEncode<Envelope<UnitRelation[]>>(path, { goodsSn })
  return ((reply.statusCode === 1 && reply.object) || []).flatMap((sent) => {
    const [unitFrom, unitTo, rate] = [sent.unitFrom, sent.unitTo, sent.rate].map(figure)
    return unitFrom && unitTo && rate ? { unitFrom, unitTo, rate, goodsSn } : []
  })
}

/** `id` is that of the goods' unit record. */
export async function isUnitFreeOfBusiness(id: number): Promise<boolean> {
  const path = '/admin/inner/goods/unit/mianDeputy/checkIsDeleteGoodsUnit.ac'
  const reply = await diraServices.postEncode<Envelope>(path, { id }, { ignoreError: true })
  return reply.statusCode === 1
}

/** Why the goods' units may not change as long as its documents are open, if so. */
export async function findUnfinishedBusiness(goodsSn: string): Promise<string | undefined> {
  const path = '/admin/inner/goods/unit/mianDeputy/checkUnfinishedBusinessForMainUnit.ac'
  const options = { params: { goodsSn }, ignoreError: true }
  const { statusCode, content } = await diraServices.post<Envelope>(path, undefined, options)
  return statusCode === 1 ? undefined : content || '该商品不能修改单位！'
}

/** Of the goods item to which the unit record `id` belongs. */
export async function hasStockOrBusiness(id: number): Promise<boolean> {
  const reply = await diraServices.post<
    Envelope<{ hasBusinessDataForAnyGoodsSns: boolean; hasStoredData: boolean }>
  >('/admin/inner/goods/unit/mianDeputy/checkGoodsUnit.ac', undefined, {
    params: { id },
    ignoreError: true,
  })
  const { hasBusinessDataForAnyGoodsSns, hasStoredData } = accepted(reply) ?? {}
  return Boolean(hasBusinessDataForAnyGoodsSns || hasStoredData)
}
