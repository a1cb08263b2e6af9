/*
 * Fills the tables that documents refer to: stores, warehouses, accounts, account items, client
 * categories and clients. `furnishRegisters` lays the base, and `seedRegisters` adds the second
 * shop, the point rules and the clients. The base has to come first, because many clients are
 * given the wholesale or retail category, which only it inserts. Both take their fixed rows from
 * `fixed.ts`, each row in just one of the two.
 */
import type { Database } from '../../frame/database'
import { seededRandom } from '../../frame/random'
import { GOODS } from '../catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../session/accounts'
import {
  CLIENT_ITEMS,
  CLIENTS,
  FREIGHT_ITEM,
  SETTLEMENT_ACCOUNTS,
  STOREHOUSES,
  STORES,
} from './fixed'

const BUILT_IN_ITEMS = {
  1: '期初调整',
  2: '销售收入',
  3: '采购支出',
  5: '优惠金额',
  6: '充值',
  7: '分销佣金',
  10: '账户互转',
  41: '零售',
}

const SHOPS = `家家乐超市 惠民生活超市 阳光便利店 鑫源烟酒行 小芳副食店 东风商行 金桥百货 顺发粮油店
  美宜家便利店 湖滨小学小卖部 老赵饭店 四季鲜果园 悦来宾馆 星空网咖 建华五金日杂 百味小吃城 万家福购物中心
  杭州市滨江区长河街道春晓社区便民服务中心食堂`.split(/\s+/)
/**
 * These names serve twice: as contacts of the shops and as clients of their own.
 */
const PEOPLE =
  `李明 陈晓燕 赵志强 孙桂兰 吴海涛 郑小红 黄伟 何静 马国庆 朱丽娟 胡斌 高玉梅 罗文杰 梁爽
  宋春华 唐磊 许慧 韩冬`.split(/\s+/)
const STREETS = ['文三路', '学院路', '古墩路', '天目山路', '教工路', '莫干山路']

/** One store with its warehouse, the usual accounts, and what items and client categories are built in. */
export function furnishRegisters(db: Database): void {
  for (const store of [STORES.public, STORES.main]) db.insert('stores', store)
  db.insert('storehouses', STOREHOUSES.main)
  const { cash, wechat, alipay } = SETTLEMENT_ACCOUNTS
  for (const account of [cash, wechat, alipay]) db.insert('accounts', account)
  // Object keys come back as strings, so the id is turned into a number again.
  for (const [id, name] of Object.entries(BUILT_IN_ITEMS)) {
    db.insert('accountItems', { id: Number(id), name, cid: 0 })
  }
  db.insert('accountItems', FREIGHT_ITEM)
  for (const item of [CLIENT_ITEMS.wholesale, CLIENT_ITEMS.retail]) db.insert('clientItems', item)
}

function seedPlacesAndAccounts(db: Database): void {
  db.insert('stores', STORES.south)
  for (const storehouse of [STOREHOUSES.backRoom, STOREHOUSES.south]) {
    db.insert('storehouses', storehouse)
  }
  const { bank, southCash } = SETTLEMENT_ACCOUNTS
  for (const account of [bank, southCash]) db.insert('accounts', account)
  for (const name of ['包装费', '房租水电', '其他收入']) db.insert('accountItems', { name })
  db.insert('accountItems', { name: '装卸费', isEnable: 0 })
}

function seedClientItems(db: Database): void {
  db.insert('pointRules', { id: 1, cashState: 1 })
  db.insert('pointRules', { id: 2, discountState: 1 })
  for (const item of [CLIENT_ITEMS.member, CLIENT_ITEMS.vip]) db.insert('clientItems', item)
  // A row holds from its `minPoint` upwards: 1,000 points give 98, and the 6,000 of `CLIENTS.vip`
  // reach the second row and give 95.
  db.insert('clientItemPoints', { pointRuleId: 2, minPoint: 1000, discount: 98 })
  db.insert('clientItemPoints', { pointRuleId: 2, minPoint: 5000, discount: 95 })
  // The exclusion is stored for each pair of rule and SKU, so the speaker needs a row under both.
  for (const pointRuleId of [1, 2]) {
    db.insert('goodsWithoutPoints', { pointRuleId, goodsId: GOODS.speaker.id })
  }
}

function seedClients(db: Database, createTime: number): void {
  const random = seededRandom(7)
  const { member, wholesale, retail, vip } = CLIENT_ITEMS
  function everyClient() {
    // Drawn once for each call, so that the short address and the detailed one agree.
    const address = `${random.pick(STREETS)}${random.integer(1, 480)}号`
    return {
      cellphone: `1${random.pick([35, 36, 58, 86])}${random.integer(10_000_000, 99_999_999)}`,
      userId: random.pick([ACCOUNTS.owner.id, ACCOUNTS.salesperson.id]),
      provinceId: 330000,
      cityId: 330100,
      countyId: 330106,
      address,
      addressDetail: `浙江省杭州市西湖区${address}`,
      createTime,
    }
  }
  for (const client of Object.values(CLIENTS)) {
    // The client's own fields are spread last and replace the drawn ones, such as the cellphone.
    // The draws still happen, so a new fixed client changes all the random clients below.
    db.insert('clients', { ...everyClient(), userId: ACCOUNTS.salesperson.id, ...client })
  }
  for (const clientName of SHOPS) {
    // 100 stands twice to double its odds: about half of the shops get no reduction.
    const terms = { clientItem: wholesale.id, discount: random.pick([100, 100, 98, 95]) }
    db.insert('clients', { ...everyClient(), ...terms, clientName, contacts: random.pick(PEOPLE) })
  }
  for (const clientName of PEOPLE) {
    // Likewise, about half of these people become members.
    const clientItem = random.pick([member, member, retail, vip]).id
    db.insert('clients', { ...everyClient(), clientName, clientItem })
  }
}

export function seedRegisters(db: Database, time: number): void {
  seedPlacesAndAccounts(db)
  seedClientItems(db)
  seedClients(db, time)
}
