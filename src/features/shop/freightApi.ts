/*
 * Reads and changes the shop's freight templates, and puts them on goods. What is read gets its
 * gaps filled, so that screens can rely on names, rule lists and province lists being there.
 * Changes to templates go through `changed`, which drops the cached list and marks it stale once
 * the back end has accepted. Free shipping is no stored template: it is shown as id 0 and sent as
 * an empty id.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  listOf,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { TempletDraft } from './rules/freight'
import type { DeliveryFeeTemplet, FreightProvince, SavedTemplet } from './types'

const PATH = '/admin/shop/wechat/deliveryfeetemplet'
const { BRDGOODSDELIVERYFEELIST } = HttpActionConstant

/** The choice that is no template. */
export const FREE_SHIPPING: DeliveryFeeTemplet = {
  id: 0,
  templetName: '包邮',
  isDefault: 0,
  templateType: 0,
}

export const BY_WEIGHT = 2

/**
 * Has no `templateType`, so a listed template that came without one stays so, and
 * `chargesByWeight` knows that it has to ask.
 */
const BLANK: DeliveryFeeTemplet = { templetName: '', isDefault: 0 }

export async function getFreightPage(page: number): Promise<RowsPage<DeliveryFeeTemplet>> {
  type Page = RowsPage<{ deliveryFeeTempletVO: DeliveryFeeTemplet }>
  const reply = await diraServices.postEncode<Page>(BRDGOODSDELIVERYFEELIST, { page })
  return pageOf(unlessRefused(reply), (row) => filled(BLANK, row.deliveryFeeTempletVO))
}

/** All templates, with free shipping in front. One without an id would be taken for that. */
export async function getFreightChoices(): Promise<DeliveryFeeTemplet[]> {
  const reply = await diraServices.post<DeliveryFeeTemplet[]>(
    `${PATH}/refurbishedDeliveryFeeTempletListJSON.ac`,
  )
  const templets = listOf(reply).filter(({ id }) => id)
  return [FREE_SHIPPING, ...templets.map((templet) => filled(BLANK, templet))]
}

export async function getFreightTemplet(templetId: number): Promise<TempletDraft> {
  const reply = await diraServices.post<Envelope<SavedTemplet>>(
    `${PATH}/getDeliveryFeeTempletInfoByTempletId.ac`,
    undefined,
    { params: { templetId } },
  )
  const { deliveryFeeTempletVO: templet, deliveryFeeTempletItemList } = accepted(reply) ?? {}
  // A rule without a province list gets an empty one. Provinces without an id are dropped, as
  // nothing could tell them apart.
  const rules = deliveryFeeTempletItemList?.map((rule) => ({
    ...rule,
    deliveryFeeTempletItemAreaList: (rule.deliveryFeeTempletItemAreaList ?? []).flatMap(
      ({ provinceId, ...province }): FreightProvince[] =>
        provinceId ? [filled({ provinceId, areaName: '', areaType: 1 }, province)] : [],
    ),
  }))
  // Here a missing type becomes 1, so `chargesByWeight` gets a definite answer from this function.
  const deliveryFeeTempletVO = filled<DeliveryFeeTemplet>({ ...BLANK, templateType: 1 }, templet)
  return filled<TempletDraft>(
    { deliveryFeeTempletVO, deliveryFeeTempletItemList: [] },
    { deliveryFeeTempletVO, deliveryFeeTempletItemList: rules },
  )
}

type Charging = Pick<DeliveryFeeTemplet, 'id' | 'templateType'>

export async function chargesByWeight({ id, templateType }: Charging): Promise<boolean> {
  // A known type answers at once, and so does a missing id: `FREE_SHIPPING` gives false without a
  // request. A template with id 7 and type 0 or none is fetched.
  if (!id || templateType) return templateType === BY_WEIGHT
  return (await getFreightTemplet(id)).deliveryFeeTempletVO.templateType === BY_WEIGHT
}

/** Answers what the back end says of the change. Only this one cached list is out of date. */
async function changed(request: Promise<Envelope>): Promise<string> {
  const reply = await request
  accepted(reply)
  // The cached list has to go before `markStale`, since a screen that refreshes on that mark could
  // otherwise be given the old rows.
  diraServices.httpCacheGet.remove(BRDGOODSDELIVERYFEELIST)
  markStale('freightTemplets')
  return reply.content ?? ''
}

export const saveFreightTemplet = (templet: TempletDraft, ticket: SaveTicket) =>
  changed(diraServices.post(`${PATH}/saveOrUpdate.ac`, templet, { ticket }))

export const deleteFreightTemplet = (id: number) =>
  changed(
    diraServices.postEncode(`${PATH}/deliveryFeeTempletDelete.ac`, undefined, { params: { id } }),
  )

export const setDefaultTemplet = (id: number) =>
  changed(diraServices.postEncode(`${PATH}/setIsDefault.ac`, undefined, { params: { id } }))

/** Puts a template, or free shipping, on all goods that are on sale. */
export async function setFreightOfAll(templetId?: number): Promise<void> {
  // An id of 12 is sent as 12 with `isDeliveryFee` 1. Both 0 and `undefined` are sent as an empty
  // id with `isDeliveryFee` 0. `goodsIds` stays empty because `isAll` covers them.
  const reply = await diraServices.post<Envelope>(
    '/admin/shop/wechat/commodity/setDeliverytempletBatch.ac',
    {
      deliveryFeeTempletId: templetId || '',
      goodsIds: [],
      isDeliveryFee: templetId ? 1 : 0,
      isAll: 1,
      isOnSale: 1,
      unCheckGoodsWeight: true,
    },
  )
  accepted(reply)
  // The templates themselves are unchanged, so only the goods are marked stale.
  markStale('shopGoods')
}
