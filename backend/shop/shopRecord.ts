/*
 * Serves and saves the shop's own record. Name, sharing texts and link are made from the company
 * and the user at each reading and never stored here; just three delivery settings are, as a shop
 * document over defaults. A save may also carry the base config, which it hands on to
 * storeBaseConfig.
 */
import type { WechatShop } from '@/features/shop/settingsTypes'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import { companyOf } from '../session/company'
import { storeBaseConfig } from './baseConfig'
import { readShopDocument, storeShopDocument } from './documents'

type Settings = Pick<WechatShop, 'deliveryType' | 'showDeliveryType' | 'storehouseIds'>

const NEW_SHOP: Settings = { deliveryType: 0, showDeliveryType: '1;2;', storehouseIds: [] }

export const shopSettingsOf = (db: Database): Settings => ({
  ...NEW_SHOP,
  ...readShopDocument<Settings>(db, 'shop'),
})

function readShop({ db, origin, user }: Call): Omit<WechatShop, 'wechatShopBaseConfigVO'> {
  const { id, comName, logo } = companyOf(db)
  return {
    shopName: comName,
    shareTitle: comName,
    shareImg: logo ?? '',
    description: `${comName}的微商城，在线订货`,
    shortShareLink: `${origin}/brd/${id}?s=${user.id}`,
    ...shopSettingsOf(db),
  }
}

const SHAPE: Shape<WechatShop> = {
  deliveryType: 'number',
  showDeliveryType: 'text',
  storehouseIds: ['number'],
  wechatShopBaseConfigVO: {
    storeNumberScale: 'number',
    storeNumberAddition: 'number',
    commodityLabelMap: 'text',
    lstShopBindStorehouse: [
      { storeId: 'number', storeSelectable: 'number', storehouseIds: ['number'] },
    ],
    autoTransferOrderStatus: 'number',
    autoSynCommoditySwitch: 'number',
    priceHideSwitch: 'number',
  },
}

function saveShop(call: Call) {
  const { db, input } = call
  const sent = input.json<Partial<WechatShop>>(SHAPE)
  // Settings that the request leaves out keep their stored values, and picking the three by name
  // keeps everything else out of the document.
  const { deliveryType, showDeliveryType, storehouseIds } = { ...shopSettingsOf(db), ...sent }
  const config = sent.wechatShopBaseConfigVO
  // Stands before both writes, so a refusal leaves nothing half saved. Without a base config this
  // compares NaN with 0, which is false, and the save goes on.
  if (Number(config?.storeNumberScale) < 0) refuse('库存百分比不能小于0')
  storeShopDocument<Settings>(db, 'shop', { deliveryType, showDeliveryType, storehouseIds })
  if (config) storeBaseConfig(db, config)
  // Reads again after the writes, so the reply shows what is now in force.
  return ok(readShop(call))
}

const PATH = '/admin/shop/wechat/wechatShop'

export const shopRecordArea: Area = {
  endpoints: [
    endpoint(`${PATH}/getWechatShopInfo.ac`, (call) => ok(readShop(call))),
    endpoint(`${PATH}/saveWechatShopInfo.ac`, 'shopInfoEdit', saveShop),
  ],
}
