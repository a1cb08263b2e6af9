/*
 * Checks the warning before an online refund, first on a real sale and then on a bare reply. The
 * first test converts a seeded shop order through the backend's own functions, lowers what the
 * sale was paid and asks for the warning. Only a walk-in whose sale took less than she paid gets
 * one.
 */
import { expect, it, vi } from 'vitest'
import { readDocument, replaceDocument } from '../../../backend/books/documents'
import { CLIENTS } from '../../../backend/books/seed/fixed'
import { connectShop } from '../../../backend/connectShop'
import { shopItself } from '../../../backend/shopOrders/actor'
import { toSaleOrder } from '../../../backend/shopOrders/convert'
import { shopOrderSn } from '../../../backend/shopOrders/seed'
import { getRefundWarning } from './refundWarning'

it.each([
  ['as ordered', 13, 0, ''],
  ['for less, with the rest handed back', 6.5, 0, /少 ¥6\.50.*全额退回 ¥13\.00/],
  ['to a client, whose credit the rest is', 6.5, CLIENTS.plain.id, ''],
])('before a refund online, of an order sold %s', async (_, paid, clientId, told) => {
  const db = connectShop()
  const ordersSn = shopOrderSn(db, 'unlinked')
  const actor = shopItself(db)
  const { sale } = toSaleOrder(db, { ordersSns: [ordersSn], clientId }, actor, { sells: true })
  const [payment] = readDocument(db, sale.id).payments
  // The payment and needAmount are lowered together: 6.5 paid of 13 leaves 6.50 for the warning to
  // name.
  const payments = [{ ...payment!, amount: paid }]
  replaceDocument(db, sale, { ...sale, needAmount: paid, payments }, actor)
  expect(await getRefundWarning(ordersSn)).toEqual(told ? expect.stringMatching(told) : '')
})

it('says nothing before a refund where the sale does not tell what was paid', async () => {
  // One reply serves both requests: object answers for the shop order, order for the sale. As
  // alreadyPaid is missing, totalAmount stands in for it, and 13 less 13 leaves nothing to tell.
  const object = { tradeSn: 'T1', wholesaleOrdersSn: 'XS1', totalAmount: 13 }
  const order = { state: 2, trueTotalAmount: 13, receiptRemain: 0 }
  const reply = JSON.stringify({ statusCode: 1, object, order })
  vi.stubGlobal('fetch', async () => new Response(reply))
  expect(await getRefundWarning('DD1')).toBe('')
})
