/*
 * Checks finding, saving and masking clients, and the dates by which they must pay. Most tests
 * call the front end's API functions after `connectShop`. Those about rights post as a salesperson
 * through `testShop`, since what is masked or refused depends on who asks. Several read the
 * database afterwards, because a reply alone would not show what was stored.
 */
import { describe, expect, it, vi } from 'vitest'
import * as api from '@/features/clients/api'
import { getOwnerNames } from '@/features/clients/names'
import * as search from '@/features/clients/searchApi'
import type { RowsPage } from '@/foundation/core/http/replies'
import type { Client, ClientRowReply, ClientListQuery } from '@/features/clients/types'
import { diraServices } from '@/foundation/core/http'
import { dateFormat } from '@/foundation/core/time/dates'
import { readClient } from '../books/clients'
import { CLIENT_ITEMS, CLIENTS, STOREHOUSES } from '../books/seed/fixed'
import { connectShop } from '../connectShop'
import { ACCOUNTS } from '../session/accounts'
import { grantOnly } from '../session/rights'
import { testShop } from '../testShop'
import { bookDocument } from '../books/documents'
import { settlementDate } from './records/creditPeriods'
import { CLIENT_TAGS } from './seed'

const { plain, member, debtor, prepaid, stopped } = CLIENTS
const PATH = '/admin/inner/client'

it('names the salesperson of a client who works in another shop by now', async () => {
  const db = connectShop()
  const { owner, salesperson } = ACCOUNTS
  const { main, south } = STOREHOUSES
  // The owner is kept to the main shop while the salesperson moves to the south one, so her name
  // has to be found outside the shops that the owner may view.
  db.update('staff', owner.id, { homeStoreId: main.storeId, viewOtherComStore: 0 })
  db.update('staff', salesperson.id, { homeStoreId: south.storeId })
  const names = await getOwnerNames({ userId: salesperson.id, storeId: south.storeId })
  expect(names).toEqual({ salerName: '林小梅', storeName: '城南分店' })
})

describe('finding clients', () => {
  // Two cases guard against matching too much: a card number must be given whole, and `%` is an
  // ordinary character, not a wildcard. The tag case also sends 99, which the member is not
  // expected to have: one matching tag is enough, while the category must match as well.
  it.each<[string, Omit<ClientListQuery, 'page'>, number[]]>([
    ['name', search.keywordQuery('好邻居'), [debtor.id]],
    ['initials', search.keywordQuery('WXY'), [member.id]],
    ['number', search.keywordQuery('13900000004'), [prepaid.id]],
    ['card', { serialCardNumber: '880000000002' }, [member.id]],
    ['a part of a card', { serialCardNumber: '8800' }, []],
    ['a wildcard', search.keywordQuery('%'), []],
    ['being stopped', { status: 2 }, [stopped.id]],
    ['the shop as source', { ...search.keywordQuery('刘建军'), registerSource: 1 }, [prepaid.id]],
    ['another source', { ...search.keywordQuery('王秀英'), registerSource: 1 }, []],
    [
      'tag and category',
      { clientTagIds: [CLIENT_TAGS.regular.id, 99], clientItem: CLIENT_ITEMS.member.id },
      [member.id],
    ],
  ])('by %s', async (_, query, ids) => {
    connectShop()
    const { rows } = await search.clientListQuery({ ...query, page: 1 })
    expect(rows.map((row) => row.id)).toEqual(ids)
  })

  it('keeps stopped clients from orders, but not from filters', async () => {
    connectShop()
    const searchKey = stopped.clientName
    expect((await search.searchClients(1, { searchKey })).rows).toEqual([])
    expect((await search.searchClients(1, { searchKey, withStopped: true })).rows).toHaveLength(1)
    await expect(search.checkAccessByClientName(searchKey)).rejects.toThrow('该客户已停用')
    // A name that no client has gives undefined and no error, which tells it apart from a stopped
    // client's.
    expect(await search.checkAccessByClientName('100%新客')).toBeUndefined()
    expect(await search.checkAccessByClientName(plain.clientName)).toMatchObject({ val: plain.id })
  })
})

describe('saving a client', () => {
  it('books points and a negative opening debt, which then keeps her from deletion', async () => {
    connectShop()
    // The opening debt is dated 1e9 ms back, about eleven and a half days. Being negative, it is
    // money the client has in advance, and it must reach `balance` with its sign.
    const debt = { initDebtAmount: -200.5, initDebtTime: Date.now() - 1e9, initDebtRemark: '预存' }
    const saved = await api.saveClient({ ...(await api.getClient(plain.id)), score: 70 }, { debt })
    expect(saved).toMatchObject({ ...debt, balance: -200.5, score: 70 })
    // The refusal to delete comes back as false, not as an exception.
    expect(await api.deleteClient(plain.id)).toBe(false)
  })

  it('never stores a masked number, and does not give one away to a search', async () => {
    const { db, asSalesperson } = testShop()
    const { id: salerId } = ACCOUNTS.salesperson
    // The client is made the owner's, so the salesperson, left with the right to edit alone, sees
    // her number masked.
    db.update('clients', plain.id, { userId: ACCOUNTS.owner.id })
    grantOnly(db, salerId, ['clientEdit'])
    const { objClient } = await asSalesperson<{ objClient: Client }>(`${PATH}/clientGet.ac`, plain)
    expect(objClient).toMatchObject({ cellphone: '139****0001', phoneDesensitizeFlag: true })
    // These are the first ten digits of the real number. A hit would confirm digits that the mask
    // hides, so the client must not be among the rows.
    const search = { cellphone: '1390000000' }
    const { rows } = await asSalesperson<RowsPage<ClientRowReply> & { records: number }>(
      `${PATH}/clientListJSON.ac`,
      search,
    )
    expect(rows.map((row) => row.id)).not.toContain(plain.id)

    // The record goes back just as it was received, mask included. The remark must change while
    // the stored number stays.
    const clientVO = JSON.stringify({ ...objClient, remark: '改过' })
    await asSalesperson(`${PATH}/clientBaseInfoSave.ac`, { clientVO })
    expect(readClient(db, plain.id)).toMatchObject({ cellphone: plain.cellphone, remark: '改过' })

    // Taking the client over by sending her own id as `userId` would make the number visible to
    // her, so it needs a right that she lacks.
    const asHerOwn = { clientVO: JSON.stringify({ ...objClient, userId: salerId }) }
    const { content } = await asSalesperson(`${PATH}/clientBaseInfoSave.ac`, asHerOwn)
    expect(content).toContain('权限不足')
  })

  it('sends no masked number back, and changes the rest', async () => {
    const db = connectShop()
    // This watches what the front end sends, so the mask has to be left out before the request and
    // not merely ignored by the server.
    const sending = vi.spyOn(diraServices, 'postEncode')
    const hidden = { cellphone: { masked: '139****0001' }, phone: { masked: '057****' } }
    const client = { ...(await api.getClient(plain.id)), ...hidden }
    await api.saveClient(client)
    await api.updateClient({ ...client, address: '新地址' })
    // Without this count, the check for `*` would also pass if nothing had been sent.
    expect(sending).toHaveBeenCalledTimes(2)
    expect(JSON.stringify(sending.mock.calls)).not.toContain('*')
    expect(readClient(db, plain.id)).toMatchObject({
      cellphone: plain.cellphone,
      address: '新地址',
    })
  })

  // The second and third cases send the client's record unchanged, so the refusal must come from
  // the points or the debt beside it. The last has no id, which makes it a new client.
  it.each([
    ['a change of the record', { id: plain.id, clientName: '改名' }, {}],
    ['points', plain, { score: 5 }],
    ['an opening debt', plain, { initDebtAmount: 5 }],
    ['a debt limit of a new client', { clientName: '新客', clientDebtLimit: 5 }, {}],
  ])('refuses %s without its right', async (_, client, more) => {
    const sent = { clientVO: JSON.stringify(client), ...more }
    const reply = await testShop().asSalesperson(`${PATH}/clientBaseInfoSave.ac`, sent)
    expect(reply.content).toContain('权限不足')
  })
})

describe('a user who may not see a client’s numbers', () => {
  // A save answers with the client too, so it is tested beside the reads. It sends only an id and
  // changes nothing.
  it.each([
    ['clientGet', { id: debtor.id }],
    ['clientListJSON', { cellphone: debtor.cellphone }],
    ['clientSelectJSON', { searchKey: debtor.clientName }],
    ['checkAccessByClientName', { clientName: debtor.clientName }],
    ['clientBaseInfoSave', { clientVO: JSON.stringify({ id: debtor.id }) }],
  ])('gets them masked from %s', async (action, sent) => {
    const { db, asSalesperson } = testShop()
    // A second number is stored so that the check below covers `phone` as well as `cellphone`.
    db.update('clients', debtor.id, { userId: ACCOUNTS.owner.id, phone: '88776655' })
    const reply = JSON.stringify(await asSalesperson(`${PATH}/${action}.ac`, sent))
    expect(reply).toContain('139****0003')
    expect(reply).not.toMatch(new RegExp(`${debtor.cellphone}|88776655`))
  })
})

describe('credit periods', () => {
  // The dates follow from the period that holds the sale: take the month in which the next period
  // starts, add the months ahead, then set the day. With start day 25, a sale of January 24 has
  // its next period in January and settles on February 10; a day later it is February, so March
  // 10. Days beyond a month's end are cut to its last: start day 99 makes February 28 open a new
  // period, and day 31 gives April 30.
  it.each([
    ['2025-01-24', 25, 1, 1, 10, '2025-02-10'],
    ['2025-01-25', 25, 1, 1, 10, '2025-03-10'],
    ['2025-02-28', 99, 1, 0, 99, '2025-03-31'],
    ['2025-01-01', 1, 3, 12, 31, '2026-04-30'],
  ])('settle a sale of %s, from day %i', (day, start, months, ahead, settlementDay, expected) => {
    const rule = {
      creditPeriodMode: 3,
      creditPeriodStartDay: start,
      creditPeriodMonths: months,
      creditSettlementMonthType: ahead,
      creditSettlementDay: settlementDay,
    }
    // Noon without an offset is read as local time, far enough from midnight that the calendar day
    // cannot slip.
    const date = settlementDate(rule, Date.parse(`${day}T12:00`))
    expect(dateFormat(date?.valueOf(), 'yyyy-MM-dd')).toBe(expected)
  })

  it('make a client overdue by the rule of her own that a sale was booked under', async () => {
    const db = connectShop()
    const businessTime = Date.now() - 12 * 86_400_000
    // Nothing is paid with the sale, so its 30 stays open and can become overdue.
    const sell = () =>
      bookDocument(
        db,
        { kind: 'sale', clientId: debtor.id, needAmount: 30, businessTime },
        ACCOUNTS.owner,
      )
    const client = await api.getClient(debtor.id)
    const withDays = (creditPeriodDays: number) =>
      api.saveClient({ ...client, creditPeriodMode: 2, creditPeriodDays })
    expect(client.clientOverdueStatus).toBe(0)
    await withDays(12)
    sell()
    // The sale is exactly 12 days old and was booked under 12 days, so it is still in time.
    // Shortening the rule to 11 afterwards must not touch it.
    expect((await withDays(11)).clientOverdueStatus).toBe(0)
    sell()
    // The second sale was booked under 11 days and is 12 days old, so it is overdue. Allowing 30
    // days now does not take that back.
    expect((await withDays(30)).clientOverdueStatus).toBe(1)
  })
})
