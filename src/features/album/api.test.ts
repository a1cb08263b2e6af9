/*
 * Checks that a post which is read and saved again keeps the row ids and lock versions of its
 * goods and client categories. A stubbed `fetch` answers both requests alike and records their
 * bodies.
 */
import { expect, it, vi } from 'vitest'
import { getOneShopPost, savePost } from './api'

const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }

it('gives the goods and client categories of a post back with the ids of their rows', async () => {
  const rows = {
    postGoodsVOList: [{ id: 71, goodsId: 5, goodsSn: 'A5', optimisticLockVersion: 2 }],
    shopPostVisableClientItemVOList: [{ id: 81, clientItemId: 3, clientItemName: '会员客户' }],
  }
  const sent: string[] = []
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit) => {
    sent.push(String(body))
    return new Response(JSON.stringify({ statusCode: 1, object: { postVO: { id: 9 }, ...rows } }))
  })
  await savePost(await getOneShopPost(9), ticket)
  // The first body belongs to the read, the second to the save.
  expect(JSON.parse(sent[1] ?? '')).toMatchObject(rows)
})
