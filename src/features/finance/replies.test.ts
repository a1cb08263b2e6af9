/*
 * Runs two finance calls against a stubbed `fetch` and checks what they make of a reply and what
 * they send. Each test installs its own stub before the call, so no server is reached.
 */
import { expect, it, vi } from 'vitest'
import { bookTransfer } from './chargeApi'
import { getTurnovers } from './flowApi'
import { toTransferForm } from './rules/entries'

const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }

it('lists the accounts whose balances cannot be read, without any', async () => {
  vi.stubGlobal('fetch', async (address: string) => {
    const isList = address.includes('accountFinaceList')
    // The account list succeeds while everything else answers `statusCode` 0, so the balance
    // request fails and the row has to survive it. `toEqual` ignores undefined members, so a row
    // lacking `balance` altogether would pass too.
    const reply = isList ? { rows: [{ accountId: 1, accountName: '现金' }] } : { statusCode: 0 }
    return new Response(JSON.stringify(reply))
  })
  const { rows } = await getTurnovers(1, { period: { begin: Date.now(), end: Date.now() } })
  expect(rows).toEqual([{ accountId: 1, accountName: '现金', balance: undefined }])
})

it('books a transfer without a balance that nobody has seen', async () => {
  const sent: URLSearchParams[] = []
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit) => {
    sent.push(new URLSearchParams(String(body)))
    return new Response('{"statusCode":1}')
  })
  const entry = { fromAccount: { id: 1, name: '' }, toAccount: { id: 2, name: '' }, amount: 5 }
  const form = { ...entry, createTime: Date.now(), remark: '' }
  await bookTransfer(toTransferForm(form, undefined, { moment: Date.now(), places: 2 }), ticket)
  // `has` tells a field that was left out from one sent empty or as the text "undefined".
  expect([sent[0]?.get('amount'), sent[0]?.has('balance')]).toEqual(['5', false])
})
