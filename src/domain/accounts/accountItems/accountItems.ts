/*
 * Describes account items to the shared dictionary screens: their texts, paths, blank entry and
 * what to refresh after a change. It also reads the items page by page for the list, and singly
 * for the edit form.
 */
import { AppContext } from '@/foundation/core/appContext'
import {
  diraServices,
  HttpActionConstant,
  pageOf,
  RequestError,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { withId } from '@/foundation/core/http/identified'
import { markStale } from '@/foundation/platform'
import type { Dictionary } from '@/foundation/widgets'
import { getAccountItems } from '../api'
import type { AccountItem } from '../types'

export const accountItems: Dictionary<AccountItem> = {
  noun: '账目类型',
  right: 'financeManView',
  // A getter, so each read builds a new object and takes the company id from the configuration as
  // it is then, not as it was when the module loaded.
  get blank() {
    return { name: '', isEnable: 1, cid: AppContext.mainUserConfig?.cid }
  },
  paths: {
    save: '/admin/inner/finance/accountItem/accountItemSaveOrUpdate.ac',
    delete: '/admin/inner/finance/accountItem/accountItemDelete.ac',
  },
  read: getAccountItems,
  texts: { nameTaken: '账目类型名称已存在！', inUse: '已被使用的账目类型不能删除，可以停用' },
  cachedLists: [HttpActionConstant.ALLACCOUNTITEM],
  onChanged: () => markStale('accountItems'),
}

export async function getAccountItemPage(page: number) {
  const path = '/admin/inner/finance/accountItem/accountItemListJSON.ac'
  const reply = unlessRefused(await diraServices.postEncode<RowsPage<AccountItem>>(path, { page }))
  return pageOf(reply, withId)
}

/** As it is stored now, whatever the cache holds. */
export async function getAccountItem(id: number): Promise<AccountItem> {
  diraServices.httpCacheGet.remove(HttpActionConstant.ALLACCOUNTITEM)
  // The single item is looked up in the full list; one that is no longer there raises a refusal.
  const item = (await getAccountItems()).find((other) => other.id === id)
  if (!item) throw new RequestError('refused', { message: '该账目类型已被删除' })
  return { ...item }
}
