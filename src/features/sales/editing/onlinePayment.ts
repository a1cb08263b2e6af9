/*
 * Connects sales to the shared collection of online payments. `combinePay` starts a charge and
 * yields a trade number, and `getEPaymentSate` turns that number into a status.
 * `useSaleCollection` hands both to `useCollection` and adds `asSaved`, which describes the order
 * as it now stands in the editor.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
  StatusCode,
} from '@/foundation/core/http'
import { useScreen } from '@/foundation/platform'
import type { EditorWith } from '@/domain/documents/editor/editor'
import type { SavedDocument } from '@/domain/documents/editor/types'
import type { TradeStatus } from '@/domain/documents/online/types'
import { useCollection } from '@/domain/documents/online/useCollection'
import { SALE_RETURN } from '../orderKinds'
import type { SavedOrder } from '../types'

/**
 * A state that is not listed gives `undefined`, so callers must cope with an unknown status.
 */
const TRADE_STATES: Partial<Record<string, TradeStatus>> = {
  TRADE_SUCCESS: 'success',
  WAIT_BUYER_PAY: 'wait',
  TRADE_CLOSED: 'close',
}

/**
 * Resolves only with a trade number. A reply without one throws 'unknownOutcome' and is not
 * treated as unpaid.
 */
async function combinePay(combinedSn: string, authCode: string, ticket: SaveTicket) {
  const path = '/admin/inner/sale/combinePay.ac'
  type Reply = Envelope<{ tradeSn: string }>
  const sent = { combinedSn, authCode }
  const reply = await diraServices.post<Reply>(path, sent, { ticket, ignoreError: true })
  const tradeSn = accepted(reply)?.tradeSn
  // The client may have paid. The order's newest trade tells.
  if (!tradeSn) throw new RequestError('unknownOutcome')
  return tradeSn
}

async function getEPaymentSate(tradeSn: string): Promise<TradeStatus | undefined> {
  const path = '/admin/inner/sale/queryAliTradeStatus.ac'
  const { statusCode, content } = await diraServices.postEncode<Envelope>(
    path,
    { tradeSn },
    { ignoreError: true },
  )
  // Missing content is looked up as an empty key and gives `undefined`.
  const state = TRADE_STATES[content ?? '']
  // Success needs both the trade state and the reply's status code. With a failing code,
  // 'TRADE_SUCCESS' becomes `undefined`, while 'wait' and 'close' pass as they are.
  return state === 'success' && statusCode !== StatusCode.success ? undefined : state
}

/** The scan and card payments of a sale, wholesale or retail, and of an exchange that collects. */
export function useSaleCollection(order: EditorWith<'paying'>) {
  const { replace } = useScreen()
  // A return has no screen for a half-paid order, so it passes `undefined`.
  const collection = useCollection(order, {
    charge: combinePay,
    getStatus: getEPaymentSate,
    posReporting: {
      path: '/admin/inner/sale/payResultNotify.ac',
      deviceKey: 'salePosPayResultNotifyParmObj',
    },
    showHalfPaid:
      order.kind.document === SALE_RETURN
        ? undefined
        : (ordersSn) => replace('eventmenu.salePartialPayment', { ordersSn }),
  })

  // The client and payments come from the editor and replace those of `opened`. The payments are
  // copied into a new array.
  function asSaved(opened: SavedDocument): SavedOrder {
    const { id: clientId, name: clientName } = order.paying.party.value
    return { ...opened, clientId, clientName, saleCombinedPays: [...order.paying.payments.value] }
  }

  return { ...collection, asSaved }
}
