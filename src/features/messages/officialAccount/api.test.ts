/*
 * Checks how replies about the menu and the shop pages are tidied, with the HTTP post replaced by
 * a fixed reply.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getShopPageList, getTreeMenus } from './api'

it('free places of the menu are no items', async () => {
  const free = { name: '+', type: 'click' }
  // Its id keeps this item although it is called "+"; the free one is dropped at both levels.
  const entry = { id: 2, name: '+' }
  const object = [{ id: 1, name: '商城', children: [entry, free] }, free]
  vi.spyOn(diraServices, 'fullPathHttpPost').mockResolvedValue({ statusCode: 1, object })
  expect(await getTreeMenus()).toEqual([{ id: 1, name: '商城', children: [entry] }])
})

it('a page of the shop without a name is called by its type', async () => {
  const object = [{ pageType: 3 }]
  vi.spyOn(diraServices, 'fullPathHttpPost').mockResolvedValue({ statusCode: 1, object })
  expect(await getShopPageList()).toEqual([{ pageType: 3, pageName: '3', pagePath: '' }])
})
