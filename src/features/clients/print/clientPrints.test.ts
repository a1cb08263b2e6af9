/*
 * Checks that loadReceipt turns to the separately read record when the reply for printing lacks an
 * amount, by looking for that amount in the laid-out paper.
 */
import { expect, it, vi } from 'vitest'
import { dealConfigData } from '@/domain/printing/layout/template'
import { loadReceipt } from './clientPrints'

it('a receipt prints from its own record where the reply for printing tells no amount', async () => {
  vi.stubGlobal('fetch', async (address: string) => {
    // The printing address gets the empty object, as do the lookups of names and balance.
    const object = address.includes('getClientRecord.ac') ? { realAmount: 50 } : {}
    return new Response(JSON.stringify({ statusCode: 1, object }))
  })
  const layOut = await loadReceipt('SK1', 7)
  const paper = layOut({
    ...dealConfigData(undefined, 48),
    companyName: '',
    currencySymbol: '¥',
    defaultFooter: '',
    now: 0,
    fields: [],
    pricePrecision: 2,
  })
  expect(JSON.stringify(paper)).toContain('¥50.00')
})
