import { beforeAll, expect, it } from 'vitest'
import { areas } from './areas'
import { CLIENTS } from './books/seed/fixed'
import { GOODS } from './books/catalogue/seed/fixedGoods'
import { ACCOUNTS, type AccountName } from './session/accounts'
import { openSession } from './session/sessions'
import { testShop } from './testShop'

const { db, app } = testShop()
const paths = areas.flatMap((area) => area.endpoints ?? []).map(({ path }) => path)
const HIDDEN_NUMBER = '13977770000'
const PURCHASE_PRICE = '7777.77'

beforeAll(() => {
  db.update('clients', CLIENTS.debtor.id, { cellphone: HIDDEN_NUMBER, userId: ACCOUNTS.owner.id })
  db.run('UPDATE goodsUnits SET factoryPrice = ?', PURCHASE_PRICE)
  db.run('UPDATE documentLines SET costPrice = ?', PURCHASE_PRICE)
})

/** Names a client, her order and a goods item in every way that requests do. */
function commonFields(): URLSearchParams {
  const { id, goodsSn, barCode } = GOODS.water
  const sql = `SELECT ordersSn FROM documents WHERE kind = 'sale' AND clientId = ?`
  const ordersSn = db.value<string>(sql, CLIENTS.debtor.id)
  const fields = {
    ...{ id, goodsId: id, spuId: id, goodsSn, barCode, storehouseId: 1 },
    ...{ clientId: CLIENTS.debtor.id, oppositeSideId: CLIENTS.debtor.id, ordersSn },
  }
  return new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)]))
}

/** Sends one request to every path, each on the untouched shop. */
async function askEverywhere(account: AccountName, query: URLSearchParams | string, body = '{}') {
  const headers = { ZELSessionSID: openSession(db, ACCOUNTS[account].id) }
  const replies = []
  for (const path of paths) {
    db.exec('BEGIN')
    const response = await app.request(`/zel${path}?${query}`, { method: 'POST', headers, body })
    const text = await response.text()
    replies.push({ path, status: response.status, text })
    db.exec('ROLLBACK')
  }
  return replies
}

it.each([
  ['', '{}'],
  ['', '[null]'],
  ['page=1e30&pageSize=1e30&clientId=3&oppositeSideId=3', '[]'],
  ['', '{"clientId":{},"clientTagRelationVOList":[]}'],
])('no path breaks down on the query "%s" with the body %s', async (query, body) => {
  const replies = await askEverywhere('owner', query, body)
  expect(replies.filter(({ status }) => status === 500).map(({ path }) => path)).toEqual([])
})

it('no path tells a salesperson a purchase price or the number of a colleague’s client', async () => {
  const pathsTelling = async (account: AccountName, secret: string) =>
    (await askEverywhere(account, commonFields()))
      .filter(({ text }) => text.includes(secret))
      .map(({ path }) => path)

  for (const secret of [HIDDEN_NUMBER, PURCHASE_PRICE]) {
    expect(await pathsTelling('owner', secret)).not.toEqual([])
    expect(await pathsTelling('salesperson', secret)).toEqual([])
  }
})

it.each([
  ['127.0.0.1:8100', 200],
  ['localhost', 200],
  ['example.com:8100', 403],
  ['127.0.0.1.example.com', 403],
])('answers a request for the host %s with %d', async (host, status) => {
  expect((await app.request(`http://${host}/outside`)).status).toBe(status)
})
