/*
 * Describes client categories to the shared dictionary code and reads them from one of two lists:
 * all of them, or those with prices of their own. Reads go through the HTTP cache unless a fresh
 * one is asked for. The price switches are saved by a path of their own, yet pass through
 * `changing` with the same description as its other changes.
 */
import {
  accepted,
  diraServices,
  HttpActionConstant,
  type Envelope,
  listOf,
} from '@/foundation/core/http'
import { isStored } from '@/foundation/core/http/identified'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import { changing, type Dictionary } from '@/foundation/widgets'
import type { ClientItem } from '../types'

const { ALLCLIENTITEMS, ALLCLIENTITEMSENABLE } = HttpActionConstant

export const clientItems: Dictionary<ClientItem> = {
  noun: '客户分类',
  right: 'clientItemView',
  blank: { name: '', isShow: 1, showOrder: 100, priceStatus: 0, sysType: 0 },
  paths: {
    save: '/admin/inner/client/item/clientItemSaveOrUpdate.ac',
    delete: '/admin/inner/client/item/clientItemDelete.ac',
  },
  read: () => getClientItems(),
  nameCheck: {
    path: '/admin/inner/client/item/itemNameIsUnique.ac',
    // The back end wants the name as newName and the id as clientItemId. A new category has no id
    // yet.
    form: ({ id, name }) => ({ newName: name, clientItemId: id }),
  },
  texts: { nameTaken: '客户类型已存在！', inUse: '删除失败，不能删除已被使用的类型！' },
  cachedLists: [ALLCLIENTITEMS, ALLCLIENTITEMSENABLE],
  onChanged: () => markStale('clientItems'),
}

const toClientItem = (sent: Sent<ClientItem>) => filled<ClientItem>({ id: 0, name: '' }, sent)

/** With `priceEnable`, only the categories that have goods prices of their own. */
export async function getClientItems({ priceEnable = false, fresh = false } = {}) {
  const path = priceEnable ? ALLCLIENTITEMSENABLE : ALLCLIENTITEMS
  // Both sources take the same path. `fresh` asks the plain service, for callers that can't work
  // with a cached list.
  const source = fresh ? diraServices : diraServices.httpCacheGet
  return listOf(await source.get<ClientItem[]>(path))
    .map(toClientItem)
    .filter(isStored)
}

/**
 * Takes a list, so that several switches go out in one request, as JSON text in a single form
 * field.
 */
export async function savePriceStatus(switches: Pick<ClientItem, 'id' | 'priceStatus'>[]) {
  const request = diraServices.postEncode<Envelope>('/admin/inner/client/item/savePriceStatus.ac', {
    clientItems: JSON.stringify(switches),
  })
  accepted(await changing(clientItems, request), '保存失败！')
}
