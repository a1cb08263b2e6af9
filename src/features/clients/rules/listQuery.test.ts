import { expect, it } from 'vitest'
import { filterQuery, nextSort, type ClientSort } from './listQuery'

it('sends 0 for salesperson and store, and for nothing else', () => {
  const none = { val: 0, text: '' }
  const filters = { tags: [], area: '', enabled: 0, viewShopState: 0, showDebtType: 0 }
  expect(filterQuery({ ...filters, saler: none, storeUser: none })).toEqual({
    clientTagIds: [],
    userId: 0,
    storeId: 0,
  })
})

it.each<[ClientSort, ClientSort['sidx'], string]>([
  [{ sidx: 'balance', sord: 'desc' }, 'clientName', 'asc'],
  [{ sidx: 'clientName', sord: 'asc' }, 'clientName', 'desc'],
  [{ sidx: 'clientName', sord: 'asc' }, 'balance', 'desc'],
  [{ sidx: 'balance', sord: 'desc' }, 'balance', 'asc'],
])('after %o, a tap on %s sorts %s', (sort, sidx, sord) => {
  expect(nextSort(sort, sidx)).toEqual({ sidx, sord })
})
