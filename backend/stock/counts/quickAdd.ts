/*
 * Creates a goods item from a short form, checking name, number and barcode before any row goes
 * in. The spus row comes first, then skus, then the main unit in goodsUnits, because each insert
 * after the first needs the id of the one before. The reply is the item read back as this user may
 * see it.
 */
import { maySeePurchasePrices, readSku, skuAsSeenBy } from '../../books/catalogue/read'
import type { Call } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { issueGoodsSns } from '../../goods/codes'
import { checkGoodsSn } from '../../goods/editing/storeGoods'
import { figureOf } from '../../goods/editing/storeSku'

type Sent = Partial<Record<'name' | 'goodsSn' | 'barCode' | 'specs', string>> & {
  factoryPrice?: number
}

/** Creates a goods item without specs, units or stock. */
export function insertSku({ db, input, user }: Call) {
  const sent = input.json<Sent>(
    { name: 'text', goodsSn: 'text', barCode: 'text', specs: 'text', factoryPrice: 'number' },
    'goodModel',
  )
  const name = sent.name?.trim() || refuse('请输入商品名称')
  const goodsSn = sent.goodsSn || (issueGoodsSns(db, 1)[0] ?? '')
  checkGoodsSn(db, goodsSn)
  const barCode = sent.barCode || null
  // Null equals nothing in SQL, so goods without a barcode do not clash with each other.
  const isTaken = db.value('SELECT 1 FROM goodsUnits WHERE barCode = ?', barCode)
  if (isTaken && !readSetting(db, 'allowSameSkuBarcode')) refuse(`条码 ${barCode} 已被其他商品使用`)

  const now = Date.now()
  const spu = { name, specs: sent.specs ?? '', createTime: now, updateTime: now }
  const goodsId = db.insert('skus', { spuId: db.insert('spus', spu), goodsSn })
  // A price from a user who may not see purchase prices is dropped, and 0 is stored.
  const factoryPrice = (maySeePurchasePrices(user) && figureOf(sent.factoryPrice, '采购价')) || 0
  db.insert('goodsUnits', { goodsId, main: 1, barCode, factoryPrice })
  return ok(skuAsSeenBy(user, readSku(db, goodsId)).goodsVO)
}
