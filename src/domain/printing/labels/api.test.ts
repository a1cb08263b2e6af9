/*
 * Checks how label goods get their row ids and how label templates get their owner, with the
 * server's answers stubbed.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { OrderType } from '@/foundation/core/constants/orderType'
import { getLabelGoods, getLabelTemplates } from './api'

it('tells label rows apart that have no id, and knows them again on the next page', async () => {
  const pages = [
    ['水', '茶', '水'],
    ['茶', '酒'],
  ]
  const post = vi.spyOn(diraServices, 'post')
  for (const names of pages) {
    const rows = names.map((goodsName) => ({ barCode: '69', goodsName, number: 1 }))
    post.mockResolvedValueOnce({ statusCode: 1, object: { rows, page: 1, total: 2 } })
  }
  // The array awaits its entries in order, so page 1 gets the first stubbed answer and page 2 the
  // second.
  const [first, second] = [await getLabelGoods({ page: 1 }), await getLabelGoods({ page: 2 })]
  expect(new Set(first.rows.map(({ id }) => id)).size).toBe(3)
  // On page 2 the tea has the id of row 1 on the first page, while the wine matches no row and
  // gives -1.
  expect(second.rows.map(({ id }) => first.rows.findIndex((row) => row.id === id))).toEqual([1, -1])
})

it.each([
  ['a goods label', OrderType.customLabel, [0, 0, 7]],
  ['a package label', OrderType.packeLabelOrder, [undefined, 0, 7]],
])('knows whose the template of %s is', async (_name, orderType, owners) => {
  // A missing company becomes 0 for a goods label only. A package label keeps it undefined, apart
  // from a real 0.
  const object = [{ cid: null }, { cid: 0 }, { cid: 7 }]
  vi.spyOn(diraServices, 'fullPathHttpPost').mockResolvedValueOnce({ statusCode: 1, object })
  expect((await getLabelTemplates(orderType)).map(({ cid }) => cid)).toEqual(owners)
})
