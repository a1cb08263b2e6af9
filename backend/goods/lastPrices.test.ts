import { expect, it } from 'vitest'
import { PriceType } from '@/domain/goods/types/list'
import { ACCOUNTS } from '../session/accounts'
import { testShop } from '../testShop'
import { readClient } from '../books/clients'
import { clientPriceRows } from '../lines/offers'

type Sold = Record<'clientId' | 'goodsId' | 'unitId', number>

it.each([
  [{ lowerToClearLastPrice: 1 }, -0.01, false],
  [{ lowerToClearLastPrice: 1 }, 100, true],
  [{ higherToClearLastPrice: 1 }, 100, false],
  [{ higherToClearLastPrice: 1 }, -0.01, true],
  [{ higherToClearLastPrice: 1, defaultLastPrice: 0 }, 100, true],
])('with %j, a price %d from the last one keeps that: %s', async (switches, change, isKept) => {
  const { db, asOwner } = testShop()
  const config = JSON.stringify({ defaultLastPrice: 1, ...switches })
  db.run(`REPLACE INTO userConfig VALUES (?, 'businessConfig', ?)`, ACCOUNTS.owner.id, config)
  const { clientId, goodsId, unitId } = db.get<Sold>(
    `SELECT clientId, goodsId, unitId FROM documents
     JOIN documentLines ON documents.id = documentId
     WHERE kind = 'sale' AND documents.state = 2 AND clientId AND rate = 1 AND price > 1`,
  )!
  const lastPrice = () =>
    clientPriceRows(db, readClient(db, clientId), [goodsId]).find((row) => row.unitId === unitId)
      ?.clientPrice
  const before = lastPrice()!

  const reply = await asOwner('/admin/inner/goods/batchEditGoodsFixPriceAndClientItem.ac', {
    lstGoods: [{ id: goodsId }],
    priceList: [{ priceType: PriceType.sale, priceNew: before + change }],
  })
  expect(reply.statusCode).toBe(1)
  expect(lastPrice()).toBe(isKept ? before : undefined)
})
