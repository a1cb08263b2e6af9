import { askedScope, within } from '../books/scope'
import { endpoint } from '../frame/area'

/** The accounts and items that editors and filters choose from. They need no right. */
export const choiceEndpoints = [
  // filterComStore 1 asks for accounts to pay into; filters also want the disabled ones.
  endpoint('/admin/inner/finance/account/allAccount.ac', (call) => {
    const { db, input } = call
    const sql = `
      SELECT accounts.*, stores.name AS storeName FROM accounts LEFT JOIN stores ON stores.id = storeId
      WHERE (status = 1 OR ?) AND ${within(askedScope(call))} ORDER BY showOrder, accounts.id`
    return { rows: db.all(sql, input.number('filterComStore') !== 1) }
  }),

  endpoint('/admin/inner/finance/account/accountListSelectJSON.ac', ({ db, user }) => ({
    optionList: db.all(
      `SELECT id, name AS text FROM accounts WHERE ${within(user.scope.view)} ORDER BY showOrder, id`,
    ),
    currentPage: 1,
    totalPage: 1,
  })),

  endpoint('/admin/inner/finance/accountItem/allAccountItem.ac', ({ db }) => ({
    rows: db.all('SELECT * FROM accountItems ORDER BY id'),
  })),
]
