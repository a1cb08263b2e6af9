/*
 * Checks which last prices survive a batch change of prices. Each row of the table gives the
 * user's switches, the price that is changed, its new value and the client. A sale at 10 is booked
 * first, then the prices change through the endpoint, and the client's last price is read back as
 * 10 or as missing.
 */
import { expect, it } from 'vitest'
import { PriceType } from '@/domain/goods/types/list'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { readClient } from '../books/clients'
import { bookDocument, readDocument, replaceDocument } from '../books/documents'
import { CLIENT_ITEMS, CLIENTS, STOREHOUSES } from '../books/seed/fixed'
import { DIRECTION } from '../books/types'
import { clientPriceRows } from '../lines/offers'
import { ACCOUNTS } from '../session/accounts'
import { testShop } from '../testShop'

const { id: goodsId, unitId } = GOODS.chips
/**
 * With `lower` on, a new price of 9.99 clears a last price of 10, and 20 leaves it. With `higher`
 * on it is the other way round.
 */
const [lower, higher] = [{ lowerToClearLastPrice: 1 }, { higherToClearLastPrice: 1 }]
const categoryPrice = CLIENT_ITEMS.member.id

// Both have last paid 10, which is also the price of the member's category.
it.each<[object, number, number, 'plain' | 'member', boolean]>([
  [lower, PriceType.sale, 9.99, 'plain', false],
  [lower, PriceType.sale, 20, 'plain', true],
  [higher, PriceType.sale, 20, 'plain', false],
  [higher, PriceType.sale, 9.99, 'plain', true],
  [{ ...higher, defaultLastPrice: 0 }, PriceType.sale, 20, 'plain', true],
  [higher, PriceType.sale, 20, 'member', true],
  [higher, categoryPrice, 20, 'member', false],
  [higher, categoryPrice, 20, 'plain', true],
])('with %j, price %d set to %d, the %s client keeps her last one: %s', async (...row) => {
  const [switches, priceType, priceNew, name, isKept] = row
  const client = CLIENTS[name]
  const { db, asOwner } = testShop()
  const config = JSON.stringify({ defaultLastPrice: 1, ...switches })
  // The settings must be stored before the request, which looks them up. The switches are spread
  // last, so that a row can turn `defaultLastPrice` off.
  db.run(`REPLACE INTO userConfig VALUES (?, 'businessConfig', ?)`, ACCOUNTS.owner.id, config)
  // With a price of its own, the member's category does not follow the sale price: a sale price of
  // 20 still leaves members at 10.
  db.run('REPLACE INTO goodsClientPrices VALUES (?, ?, ?, 10)', goodsId, unitId, categoryPrice)
  const line = { goodsId, unitId, unitQuantity: 1, direction: DIRECTION.out, price: 10 }
  const sale = { clientId: client.id, storehouseId: STOREHOUSES.main.id, lines: [line] }
  const id = bookDocument(db, { kind: 'sale', ...sale }, ACCOUNTS.owner)

  const reply = await asOwner('/admin/inner/goods/batchEditGoodsFixPriceAndClientItem.ac', {
    lstGoods: [{ id: goodsId }],
    priceList: [{ priceType, priceNew }],
  })
  expect(reply.statusCode).toBe(1)
  // A function, because the price is read twice, before and after the sale is replaced.
  const lastPrice = () => clientPriceRows(db, readClient(db, client.id), [goodsId])[0]?.clientPrice
  expect(lastPrice()).toBe(isKept ? 10 : undefined)
  // A new remark on the old sale brings nothing back.
  const sold = readDocument(db, id)
  replaceDocument(db, sold, { ...sold, remark: '已对账' }, ACCOUNTS.owner)
  expect(lastPrice()).toBe(isKept ? 10 : undefined)
})
