/*
 * Runs shifts through the endpoints against a fresh test shop: take over, move stock, hand over,
 * then read the reconciliation. Bookings go straight to the books, while the shift itself is
 * driven by requests, as a client would do it. The order of calls matters throughout, since the
 * stock is counted at take-over and again at hand-over, and what is booked between the two has to
 * explain the difference.
 */
import { expect, it } from 'vitest'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { readDocument, revokeDocument } from '../../books/documents'
import { CLIENTS, STOREHOUSES } from '../../books/seed/fixed'
import { writeSetting } from '../../frame/settings'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { bookTransfer } from '../../stock/transfers/book'
import { testShop } from '../../testShop'

interface Reply<Data = unknown> {
  statusCode: number
  content: string
  data: Data
}
/**
 * Only the members that the tests read. The report hangs on the row of the goods it is about.
 */
interface Row {
  goodsSn: string
  currentNumber: number
  saleNumber: number
  exceptionReport?: { id: number; actualNumber: number; optimisticLockVersion: number }
}
interface Page {
  records: Row[]
  pages: number
}
interface Shift {
  id: number
  groupId: number
  optimisticLockVersion: number
  pageRotaRecordDt: Page
}

const ROTA = '/rota-zel/rota'
const REPORTS = '/rota-zel/rotaExceptionReport'
const storehouseId = STOREHOUSES.main.id
/**
 * One page large enough for the goods of the test shop, so that rowOf need not turn pages.
 */
const everything = { pageNo: 1, pageSize: 1000 }

// Follows one shift from end to end. Later steps build on the earlier ones, as the version and
// groupId from the take-over are what the hand-over sends back.
it('hands over what was taken over and stored in, less what was sold', async () => {
  const { db, asOwner } = testShop()
  const ask = <Data>(path: string, sent: object) => asOwner<Reply<Data>>(path, sent)
  const rowOf = ({ records }: Page) =>
    records.find(({ goodsSn }) => goodsSn === GOODS.chips.goodsSn)

  // Before any take-over there is no current shift, and the answer is null rather than an error.
  expect((await ask(`${ROTA}/getCurrentTakeOverShiftInfo.ac`, {})).data).toBeNull()
  // The report is sent before the take-over, so it has no shift yet. The row read after the
  // take-over must carry it, with its actual number 8.
  const report = { goodsSn: GOODS.chips.goodsSn, beforeNumber: 9, storehouseId, type: 2 }
  const sent = { ...report, handOverShiftStatus: 1, groupId: null, actualNumber: 8 }
  expect((await ask(`${REPORTS}/saveOrUpdateReportException.ac`, sent)).statusCode).toBe(1)
  expect((await ask(`${ROTA}/takeOverShift.ac`, { storehouseId })).statusCode).toBe(1)
  // The second take-over is refused, because a shift is already under way.
  expect((await ask(`${ROTA}/takeOverShift.ac`, { storehouseId })).statusCode).toBe(0)

  const { data: taken } = await ask<Shift>(`${ROTA}/getCurrentTakeOverShiftInfo.ac`, everything)
  const before = rowOf(taken.pageRotaRecordDt)
  expect(before?.exceptionReport?.actualNumber).toBe(8)

  // Three at 12 each, which the sums at the end must show as 36.
  const lines = [seedLine({ ...GOODS.chips, price: 12 }, 3)]
  const sale = {
    kind: 'sale',
    lines,
    clientId: CLIENTS.plain.id,
    // Drafted the day before, and sold now.
    businessTime: Date.now() - 24 * 60 * 60 * 1000,
  } as const
  bookSale(db, sale, ACCOUNTS.owner)
  const { id, groupId, optimisticLockVersion } = taken
  // Asks for the numbers while the shift is still open; the same numbers must come back from the
  // finished shift below.
  const live = { ...everything, storehouseId, groupId, handStatus: true }
  const { data: counted } = await ask<Page>(`${REPORTS}/getSkuGoodsListWithExceptionInfo.ac`, live)
  // Worked out from the number at take-over, so the test does not depend on how much the sample
  // shop holds.
  const left = (before?.currentNumber ?? 0) - 3
  expect(rowOf(counted)).toMatchObject({ currentNumber: left, saleNumber: 3 })

  const handed = { id, groupId, optimisticLockVersion }
  // A version that the shift does not have is answered with 1404, and the shift stays open: the
  // proper hand-over right after it still succeeds.
  const stale = { ...handed, optimisticLockVersion: 7 }
  expect((await ask(`${ROTA}/handOverShift.ac`, stale)).statusCode).toBe(1404)
  expect((await ask(`${ROTA}/handOverShift.ac`, handed)).statusCode).toBe(1)
  const { data: last } = await ask<Shift>(`${ROTA}/getLastHandOverShiftInfo.ac`, everything)
  expect(rowOf(last.pageRotaRecordDt)).toMatchObject({ currentNumber: left, saleNumber: 3 })

  type Moved = Record<`${'takeStored' | 'inStored' | 'sale' | 'handStored'}Number`, number>
  const asked = { sidx: 'saleNumber', sort: 'desc' }
  const { data } = await ask<{ records: Moved[] }>(`${ROTA}/getTrainAccountingPageData.ac`, asked)
  expect(data.records[0]?.saleNumber).toBe(3)
  // The four numbers must add up in each row, not just for the goods sold here. They are compared
  // as close, since the quantities are floating-point numbers.
  for (const row of data.records)
    expect(row.takeStoredNumber + row.inStoredNumber - row.saleNumber).toBeCloseTo(
      row.handStoredNumber,
    )
  const sums = await ask(`${ROTA}/getTrainAccountingSummaryData.ac`, {})
  expect(sums.data).toMatchObject({ saleAmountTotal: 36 })
})

// The sale is booked before the take-over and revoked after it, so the goods come back without any
// sale or delivery within the shift.
it('counts goods as stored in whose earlier sale was revoked within the shift', async () => {
  const { db, asOwner } = testShop()
  const ask = <Data>(path: string, sent = {}) => asOwner<Reply<Data>>(`${ROTA}/${path}.ac`, sent)
  const { owner } = ACCOUNTS
  const saleId = bookSale(db, { lines: [seedLine(GOODS.unused, 1)] }, owner)
  await ask('takeOverShift', { storehouseId })
  revokeDocument(db, readDocument(db, saleId), owner)
  const { data: shift } = await ask<Shift>('getCurrentTakeOverShiftInfo', everything)
  await ask('handOverShift', shift)

  const asked = { searchKey: GOODS.unused.goodsSn }
  const { data } = await ask<{ records: object[] }>('getTrainAccountingPageData', asked)
  // The sale left the stock at -1 when it was counted at take-over, and the revocation brought it
  // back to 0. The stored-in number is thus 0 - (-1) + 0 = 1, worth one price.
  const counts = { takeStoredNumber: -1, inStoredNumber: 1, saleNumber: 0, handStoredNumber: 0 }
  expect(data.records).toMatchObject([{ ...counts, inStoredAmount: GOODS.unused.price }])
})

// The goods come from a warehouse that the salesperson may not see, yet they arrive in hers and
// must be explained there.
it('reconciles what another shop has sent, also for who sees her own shop alone', async () => {
  const { db, asSalesperson } = testShop()
  const { main, south } = STOREHOUSES
  // Binds her to the southern shop and takes away the sight of the others, before she takes over.
  db.update('staff', ACCOUNTS.salesperson.id, { homeStoreId: south.storeId, viewOtherComStore: 0 })
  const ask = <Data>(path: string, sent: object) =>
    asSalesperson<Reply<Data>>(`${ROTA}/${path}.ac`, sent)
  await ask('takeOverShift', { storehouseId: south.id })
  const way = { outStorehouseId: main.id, inStorehouseId: south.id }
  bookTransfer(
    db,
    { ...way, lines: [{ goodsId: GOODS.chips.id, unitQuantity: 7 }] },
    ACCOUNTS.owner,
  )
  const { data: shift } = await ask<Shift>('getCurrentTakeOverShiftInfo', everything)
  await ask('handOverShift', shift)

  const asked = { searchKey: GOODS.chips.goodsSn }
  const { data } = await ask<{ records: object[] }>('getTrainAccountingPageData', asked)
  // All 7 that were handed over came in during the shift: 7 - 0 + 0. The sending warehouse adds no
  // row or number.
  expect(data.records).toMatchObject([{ inStoredNumber: 7, handStoredNumber: 7 }])
})

// The salesperson is not the head, so she is refused while the setting is 1. The same request
// succeeds once it is 0, which shows that the setting is read anew at each take-over.
it('lets only the head of the schedule take over, while there is one', async () => {
  const { db, asSalesperson } = testShop()
  const takeOver = () => asSalesperson<Reply>(`${ROTA}/takeOverShift.ac`, { storehouseId })
  writeSetting(db, 'rotaEmployeeScheduleControl', 1)
  expect((await takeOver()).content).toBe('仅餐服长可接班')
  writeSetting(db, 'rotaEmployeeScheduleControl', 0)
  expect((await takeOver()).statusCode).toBe(1)
})
