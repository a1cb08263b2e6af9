import { type Area, endpoint } from '../frame/area'
import { findGoodsBySn } from './catalogue/read'
import { ACCOUNTS } from '../session/accounts'
import { findClient } from './clients'
import { operationLogEndpoint } from './operationLog'
import { booksSchema } from './schema'
import { BOOKS_AGE_IN_DAYS, DAY } from './seed/fixed'
import { seedOpeningBooks } from './seed/openingBooks'
import { seedRegisters } from './seed/registers'
import { readStock } from './stock'

/** The lists and figures that every document's editor starts from. */
const endpoints = [
  // Those of the user's shops include the disabled ones, which filters offer and editors leave out.
  endpoint('/admin/inner/storehouse/allStorehouseJSON.ac', ({ db, input }) => {
    const sql = `
      SELECT storehouses.*, storehouses.id AS val, storehouses.name AS text, stores.name AS storeName
      FROM storehouses JOIN stores ON stores.id = storeId
      WHERE status = 1 OR ? ORDER BY showOrder, storehouses.id`
    return db.all(sql, input.flag('showDisable') || input.flag('filterComStore'))
  }),

  // filterComStore 1 asks for accounts to pay into; filters also want the disabled ones.
  endpoint('/admin/inner/finance/account/allAccount.ac', ({ db, input }) => {
    const sql = `
      SELECT accounts.*, stores.name AS storeName FROM accounts LEFT JOIN stores ON stores.id = storeId
      WHERE status = 1 OR ? ORDER BY showOrder, accounts.id`
    return { rows: db.all(sql, input.number('filterComStore') !== 1) }
  }),

  endpoint('/admin/inner/finance/account/accountListSelectJSON.ac', ({ db }) => ({
    optionList: db.all('SELECT id, id AS val, name AS text FROM accounts ORDER BY showOrder, id'),
    currentPage: 1,
    totalPage: 1,
  })),

  endpoint('/admin/inner/finance/accountItem/allAccountItem.ac', ({ db }) => ({
    rows: db.all('SELECT * FROM accountItems ORDER BY id'),
  })),

  endpoint('/admin/inner/finance/banlance/banlanceClientGet.ac', ({ db, input }) => {
    const client = findClient(db, input.number('clientId'))
    return { banlance: client?.balance ?? 0, score: client?.score ?? 0 }
  }),

  endpoint('/admin/inner/storehouse/getGoodsListStoredCount.ac', ({ db, input }) =>
    input
      .jsonList<{ storehouseId: number; goodsSn: string }>('goodsList')
      .flatMap(({ storehouseId, goodsSn }) => {
        const id = findGoodsBySn(db, goodsSn)?.id
        if (!id) return []
        return { serialNo: `${storehouseId}-${goodsSn}`, ...readStock(db, [id], storehouseId)(id) }
      }),
  ),
]

/** Every document is stored here once. Stock, debts and balances follow from the documents. */
export const booksArea: Area = {
  schema: booksSchema,
  settings: { woutOrWinStore: 0, storedNumberJudgeWay: 'currentNumber', saleNegativeStore: 1 },
  seed(db) {
    const time = Date.now() - BOOKS_AGE_IN_DAYS * DAY
    seedRegisters(db, time)
    seedOpeningBooks(db, { id: ACCOUNTS.owner.id, time })
  },
  endpoints: [...endpoints, operationLogEndpoint],
}
