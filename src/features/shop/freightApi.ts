import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { DeliveryFeeTemplet, FreightProvince, FreightRule, SavedTemplet } from './types'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A freight template was saved or deleted. */
    freightTemplets: undefined
  }
}

const PATH = '/admin/shop/wechat/deliveryfeetemplet'
const { BRDGOODSDELIVERYFEELIST } = HttpActionConstant

/** The choice that is no template. */
export const FREE_SHIPPING: DeliveryFeeTemplet = {
  ...{ id: 0, templetName: '包邮', isDefault: 0, templateType: 0 },
}

export const BY_WEIGHT = 2

const BLANK: DeliveryFeeTemplet = { templetName: '', isDefault: 0, templateType: 1 }

export const BLANK_RULE: FreightRule = {
  ...{ initNumber: 1, initFee: 0, continuedNumber: 1, continuedFee: 0, freeAmountEnable: 0 },
  deliveryFeeTempletItemAreaList: [],
}

const BLANK_PROVINCE: FreightProvince = { provinceId: 0, areaName: '', areaType: 1 }

const toTemplet = (sent?: Sent<DeliveryFeeTemplet> | null) => filled(BLANK, sent)

export async function getFreightPage(page: number): Promise<RowsPage<DeliveryFeeTemplet>> {
  type Row = Sent<{ deliveryFeeTempletVO: DeliveryFeeTemplet }>
  const reply = await diraServices.postEncode<RowsPage<Row>>(BRDGOODSDELIVERYFEELIST, { page })
  return pageOf(unlessRefused(reply), (row) => toTemplet(row.deliveryFeeTempletVO))
}

/** All templates, with free shipping in front. */
export async function getFreightChoices(): Promise<DeliveryFeeTemplet[]> {
  const reply = await diraServices.post<Sent<DeliveryFeeTemplet>[] | null>(
    `${PATH}/refurbishedDeliveryFeeTempletListJSON.ac`,
  )
  return [FREE_SHIPPING, ...unlessRefused(reply ?? []).map(toTemplet)]
}

export async function getFreightTemplet(templetId: number): Promise<SavedTemplet> {
  const reply = await diraServices.post<Envelope<Sent<SavedTemplet> | null>>(
    `${PATH}/getDeliveryFeeTempletInfoByTempletId.ac`,
    undefined,
    { params: { templetId } },
  )
  const sent = accepted(reply)
  return {
    deliveryFeeTempletVO: toTemplet(sent?.deliveryFeeTempletVO),
    deliveryFeeTempletItemList: (sent?.deliveryFeeTempletItemList ?? []).map((rule) => ({
      ...filled<FreightRule>(BLANK_RULE, rule),
      deliveryFeeTempletItemAreaList: (rule.deliveryFeeTempletItemAreaList ?? []).map((province) =>
        filled(BLANK_PROVINCE, province),
      ),
    })),
  }
}

/** Answers what the back end says of the change. Only this one cached list is out of date. */
async function changed(request: Promise<Envelope>): Promise<string> {
  const reply = await request
  accepted(reply)
  diraServices.httpCacheGet.remove(BRDGOODSDELIVERYFEELIST)
  markStale('freightTemplets')
  return reply.content ?? ''
}

export const saveFreightTemplet = (templet: SavedTemplet, ticket: SaveTicket) =>
  changed(diraServices.post(`${PATH}/saveOrUpdate.ac`, templet, { ticket }))

export const deleteFreightTemplet = (id: number) =>
  changed(
    diraServices.postEncode(`${PATH}/deliveryFeeTempletDelete.ac`, undefined, { params: { id } }),
  )

export const setDefaultTemplet = (id: number) =>
  changed(diraServices.postEncode(`${PATH}/setIsDefault.ac`, undefined, { params: { id } }))

/** Puts a template, or free shipping, on all goods that are on sale. */
export async function setFreightOfAll(templetId?: number): Promise<void> {
  const reply = await diraServices.post<Envelope>(
    '/admin/shop/wechat/commodity/setDeliverytempletBatch.ac',
    {
      ...{ deliveryFeeTempletId: templetId || '', goodsIds: [], isDeliveryFee: templetId ? 1 : 0 },
      ...{ isAll: 1, isOnSale: 1, unCheckGoodsWeight: true },
    },
  )
  accepted(reply)
  markStale('shopGoods')
}
