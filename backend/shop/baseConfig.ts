/*
 * Keeps the shop's settings as JSON in a single row and works out from them how much stock is
 * offered. Reading lays the stored settings over NEW_SHOP, so a setting that was never stored
 * still has a value. Storing goes through the same read and writes the merged whole back.
 */
import type { WechatShopBaseConfig } from '@/features/shop/types'
import { type Area, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok } from '../frame/replies'

const NEW_SHOP: WechatShopBaseConfig = {
  storeNumberScale: 100,
  storeNumberAddition: 0,
  lstShopBindStorehouse: [],
  commodityLabelMap: '',
  autoTransferOrderStatus: 0,
  autoSynCommoditySwitch: 1,
  priceHideSwitch: 0,
}

/** The settings of the micro-shop that its screens, its orders and its goods go by. */
export function readBaseConfig(db: Database): WechatShopBaseConfig {
  const stored = db.value<string>('SELECT baseConfig FROM wechatShop')
  return { ...NEW_SHOP, ...(stored && JSON.parse(stored)) }
}

/** How much of the available stock the shop offers. */
export function shopStock(db: Database): (available: number) => number {
  const { storeNumberScale, storeNumberAddition } = readBaseConfig(db)
  // With 50 available, a scale of 80 and an addition of 5 this offers 45; a result below zero
  // becomes 0. The settings are read once for the returned function, not for each figure.
  return (available) => {
    const offered = (available * storeNumberScale) / 100 + storeNumberAddition
    return Number(Math.max(0, offered).toFixed(6))
  }
}

export function storeBaseConfig(db: Database, changes: Partial<WechatShopBaseConfig>): void {
  const baseConfig = JSON.stringify({ ...readBaseConfig(db), ...changes })
  // The id is fixed at 1, and the table's CHECK allows no other, so this replaces the one row.
  db.run('INSERT OR REPLACE INTO wechatShop (id, baseConfig) VALUES (1, ?)', baseConfig)
}

const PATH = '/admin/shop/wechat/wechatShop'

export const baseConfigArea: Area = {
  schema: `
    CREATE TABLE wechatShop (id INTEGER PRIMARY KEY CHECK (id = 1), baseConfig TEXT NOT NULL);`,
  endpoints: [
    endpoint(`${PATH}/getWechatShopBaseConfig.ac`, ({ db }) =>
      ok({ wechatShopBaseConfigVO: readBaseConfig(db) }),
    ),
  ],
}
