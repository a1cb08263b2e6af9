/*
 * Checks what the editor takes over when a purchase or return is copied, above all when the source
 * was revoked and the copy is meant to correct it. Each test books a document in a test shop,
 * reads it back through the app's own getPurchase and opens the editor with it as copyOrder. The
 * expectations then look at the header, lines and payments that openPurchase gives back. Nearly
 * everything runs for real; only the toast is replaced.
 */
import { expect, it, vi } from 'vitest'
import { serialNosOf } from '@/domain/lines/rules/lines'
import { AppContext } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { diraServices, HttpActionConstant } from '@/foundation/core/http'
import { DAY } from '@/foundation/core/time/clock'
import { toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { readDocument, revokeDocument } from '../../../../backend/books/documents'
import { MILK_BATCHES, SETTLEMENT_ACCOUNTS } from '../../../../backend/books/seed/fixed'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { bookPurchase } from '../../../../backend/purchases/seed/bookPurchase'
import { seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { SUPPLIERS } from '../../../../backend/suppliers/seed'
import { getPurchase } from '../api'
import { PURCHASE, PURCHASE_RETURN } from '../kinds'
import { editorKindOf } from './editorKind'
import { openPurchase } from './opening'

// The rest of the platform module stays real; only the toast is a mock, so that its calls can be
// counted.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
}))

registerRooms([{ documentKinds: [PURCHASE, PURCHASE_RETURN] }])

const { id: batchId, batchSn } = MILK_BATCHES.old
const FREIGHT = { otherCost: 300, accountItemId: 2, remark: '冷藏车' }

// The last column lists, in this order: other cost, its account item, remark, payment amounts,
// batch number of the milk and serial numbers of the speaker. The order must match the array built
// at the end of the test.
it.each([
  ['revoked purchase', PURCHASE, [300, 2, '冷藏车', [0], batchSn, ['SN1']]],
  ['revoked return', PURCHASE_RETURN, [300, 2, '冷藏车', [0], batchSn, ['SN1']]],
  ['purchase that stands', PURCHASE, [0, undefined, '', [], undefined, []]],
] as const)('the copy of a %s keeps what corrects it', async (source, kind, kept) => {
  const db = connectShop()
  // One line carries a batch and the other a serial number, since both are details that a copy of
  // a standing purchase drops.
  const lines = [
    { ...seedLine({ ...GOODS.milk, price: 2 }, 5), batchId },
    { ...seedLine({ ...GOODS.speaker, price: 100 }, 1), serialNos: ['SN1'] },
  ]
  // Nothing is paid on purpose: the revoked copies must keep a payment of 0, which the [0] in the
  // table tells apart from having no payment entry.
  const way = { ...FREIGHT, supplierId: SUPPLIERS.plain.id, lines, paid: 0 }
  const bookedKind = kind.isReturn ? 'purchaseReturn' : 'purchase'
  const booked = readDocument(db, bookPurchase(db, { ...way, kind: bookedKind }, ACCOUNTS.owner))
  // The wording of the first column steers the test, so a renamed row must still start with
  // "revoked" to be revoked.
  if (source.startsWith('revoked')) revokeDocument(db, booked, ACCOUNTS.owner)
  const { order, orderGood: goodsGroup } = await getPurchase(kind, booked.ordersSn)
  const { header, payments, store } = await openPurchase(editorKindOf(kind), {
    copyOrder: { order, goodsGroup },
  })
  // Relies on the editor keeping the lines in the order they were booked.
  const [milk, speaker] = store.lines
  expect([
    header.otherCost,
    header.otherAccountItem?.id,
    header.remark,
    payments.map(({ amount }) => amount),
    milk?.batch?.batchSn,
    speaker && serialNosOf(speaker).map(({ serialNo }) => serialNo),
  ]).toEqual(kept)
})

/** What a revoked purchase hands over to the one that corrects it. */
async function revokedCopy(
  db: Database,
  purchase: Omit<Parameters<typeof bookPurchase>[1], 'supplierId'>,
) {
  // The default supplier comes first, and the parameter type leaves the supplier out, so callers
  // need not name one.
  const way = { supplierId: SUPPLIERS.plain.id, ...purchase }
  const booked = readDocument(db, bookPurchase(db, way, ACCOUNTS.owner))
  revokeDocument(db, booked, ACCOUNTS.owner)
  // Read only after the revocation, so that the copy carries the revoked state.
  const { order, orderGood: goodsGroup } = await getPurchase(PURCHASE, booked.ordersSn)
  return { order, goodsGroup }
}

it.each([
  ['what was paid for the first', {}, [40]],
  ['what is usual where nothing tells that', { alreadyPaid: undefined }, []],
])('a purchase that corrects another is paid with %s', async (_what, unknown, paid) => {
  const db = connectShop()
  const lines = [seedLine({ ...GOODS.chips, price: 10 }, 10)]
  const { order, goodsGroup } = await revokedCopy(db, { lines, paid: 40 })
  // The second row overwrites alreadyPaid with undefined, as if the server had not told it. The
  // goods cost 10 × 10 = 100 and 40 was paid, so an amount of 40 can only come from the first
  // purchase.
  const copyOrder = { order: { ...order, ...unknown }, goodsGroup }
  // The mock is shared by the tests of this file, so earlier toasts have to be forgotten before
  // counting.
  vi.mocked(toastShow).mockClear()
  const { payments } = await openPurchase(editorKindOf(PURCHASE), { copyOrder })
  expect(payments.map(({ amount }) => amount)).toEqual(paid)
  // With a known payment no toast appears; without one the user gets exactly one.
  expect(vi.mocked(toastShow).mock.calls).toHaveLength(paid.length ? 0 : 1)
})

it('what corrects a purchase names the account that paid it, also once that was stopped', async () => {
  const db = connectShop()
  const { id, name } = SETTLEMENT_ACCOUNTS.bank
  const copyOrder = await revokedCopy(db, { lines: [seedLine(GOODS.chips, 1)] })
  // The account is stopped only after the purchase was booked with it and revoked.
  db.run('UPDATE accounts SET status = 0 WHERE id = ?', id)
  // Drops the cached account list, so that the editor does not work from one in which the account
  // still counts as active.
  diraServices.httpCacheGet.remove(HttpActionConstant.ALLACCOUNTBYCOMSTORE)
  const { payments, lists } = await openPurchase(editorKindOf(PURCHASE), { copyOrder })
  // Proves the set-up first: the account is gone from the list, so its name has to come from
  // elsewhere.
  expect(lists.totalAccounts.some((account) => account.id === id)).toBe(false)
  // Without it, nobody is told that another account takes its place.
  expect(payments).toMatchObject([{ accountId: id, accountName: name }])
})

it.each<[string, Right[], number, boolean]>([
  ['its day', ['changeBusinessTime'], 1, true],
  ['today, as she may choose no other', [], 1, false],
  ['today, as that day lies too far back', ['changeBusinessTime'], 400, false],
])('a corrected purchase is paid on %s', async (_, rights, daysAgo, keepsDay) => {
  // The rights have to be in place before the editor opens, as they help decide the date.
  AppContext.rights = new Set(rights)
  const db = connectShop()
  // One day back is near enough to be kept, 400 days is not.
  const businessTime = Date.now() - daysAgo * DAY
  const copyOrder = await revokedCopy(db, { lines: [seedLine(GOODS.chips, 1)], businessTime })
  const { header } = await openPurchase(editorKindOf(PURCHASE), { copyOrder })
  expect(header.businessTime === businessTime).toBe(keepsDay)
  // A kept day stands still; otherwise the time goes on following the clock.
  expect(header.followsClock).toBe(!keepsDay)
})
