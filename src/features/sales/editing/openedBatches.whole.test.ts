/*
 * Checks that opening a saved draft gives its batchless line a default batch when the company
 * wants the earliest one, and none otherwise. Each case books a draft in the test backend and
 * opens it through the real opener.
 */
import { afterEach, expect, it } from 'vitest'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { bookDocument } from '../../../../backend/books/documents'
import { MILK_BATCHES, STOREHOUSES } from '../../../../backend/books/seed/fixed'
import { DIRECTION, STATE } from '../../../../backend/books/types'
import { connectShop } from '../../../../backend/connectShop'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { openBasket } from '../checkout/opening'
import { openOrder } from '../saleEdit/opening'

// The configuration is shared by all tests, so it is emptied after each case.
afterEach(() => (ServerConfig.companyConfigData = {}))

// Each row holds the editor's name, its opener, the setting and the expected batch.
it.each([
  ['wholesale editor', openOrder, 1, MILK_BATCHES.old.id],
  ['retail till', openBasket, 1, MILK_BATCHES.old.id],
  ['wholesale editor', openOrder, 0, undefined],
])(
  'a draft without batches opens in the %s with the one that it would be sold from',
  async (_editor, open, defaultEarliestBatchForOrder, expected) => {
    const db = connectShop()
    ServerConfig.companyConfigData = { goodsBatchEnable: 1, defaultEarliestBatchForOrder }
    const lines = [{ goodsId: GOODS.milk.id, unitQuantity: 2, direction: DIRECTION.out }]
    const storehouseId = STOREHOUSES.main.id
    const draft = { kind: 'sale', state: STATE.draft, storehouseId, lines } as const
    const id = bookDocument(db, draft, ACCOUNTS.owner)
    // Booking returns the row's id, but the openers take the order number.
    const ordersSn = db.value<string>('SELECT ordersSn FROM documents WHERE id = ?', id)
    const { store } = await open({ ordersSn })
    // The expected list has one entry in every case, so `undefined` means a line without a batch,
    // not a missing line.
    expect(store.lines.map((line) => line.batch?.batchId)).toEqual([expected])
  },
)
