/** Where the stand-in keeps what must never be done twice. */
const BOOKINGS = [
  ...['documents', 'documentPayments', 'priceOrders', 'shifts'],
  ...['trades', 'tradeRefunds', 'proxyWithdrawals', 'resellerPayouts'],
  ...[
    'smsBatches',
    'smsPlans',
    'notices',
    'clientCoupons',
    'bulletins',
    'expressOrders',
    'waybills',
  ],
]

/** These add to them without a ticket. */
const EXCEPTIONS = [
  // An empty count, which books nothing before it is committed.
  'storeOrderSaveInit',
  // The number under which a terminal then refunds. It moves no money.
  'addRefundRecord',
]

/**
 * Names a request that books, charges, sends or pays out without the key of a save. Had its answer
 * been lost, the user would do it again.
 */
export function repeatableBookings({ url }: Request, { headers }: Response): string[] {
  const { pathname, searchParams } = new URL(url)
  const [, tables = ''] = /tables;desc="(.*)"/.exec(headers.get('Server-Timing') ?? '') ?? []
  const booked = tables.split(' ').filter((table) => BOOKINGS.includes(table))
  const isSafe =
    searchParams.has('saveKey') || EXCEPTIONS.some((name) => pathname.includes(`/${name}.`))
  return isSafe || booked.length === 0 ? [] : [`${pathname} adds ${booked.join()} without a ticket`]
}
