/*
 * Drives the list of suppliers: a keyword and a sort order make up the query of a paged list,
 * which is loaded again when suppliers or balances are marked stale. The view gets the list with
 * its own refresh in place of the original one, besides the menu and the way to a new supplier.
 */
import { ref, shallowRef } from 'vue'
import { nextSort } from '@/foundation/core/collections/sortChoice'
import { go, keyboardHide, useScreen } from '@/foundation/platform'
import { showMenu, usePagedList } from '@/foundation/widgets'
import { getSuppliers, type SupplierSort } from '../api'

export const SORTS: { sidx: SupplierSort['sidx']; text: string }[] = [
  { sidx: 'showOrder', text: '默认排序' },
  { sidx: 'supplierName', text: '名称' },
  { sidx: 'balance', text: '欠款' },
]

const openMenu = (tap: Event) =>
  showMenu(tap, [
    {
      text: '通讯录导入',
      icon: 'contact-o',
      run: () => go('eventmenu.pickFromContact', { type: 'supplier' }),
    },
  ])

export function useSupplierList() {
  const keyword = ref('')
  // Shallow, so the sort order must be replaced as a whole, as sortBy does; changing a member in
  // place would go unnoticed.
  const sort = shallowRef<SupplierSort>({ sidx: 'showOrder', sord: 'asc' })
  const list = usePagedList({
    query: () => ({ keyword: keyword.value, ...sort.value }),
    load: getSuppliers,
    key: (supplier) => supplier.id,
  })
  useScreen().onStale(['suppliers', 'balances'], list.reload)

  /** A pull drops the keyword. Trying a failed search again keeps it. */
  function refresh() {
    // Cleared before the list is refreshed, so that the new query already goes without it.
    if (!list.failure.value) keyword.value = ''
    keyboardHide()
    return list.refresh()
  }

  return {
    keyword,
    sort,
    sortBy: (sidx: SupplierSort['sidx']) => (sort.value = nextSort(sort.value, sidx)),
    list: { ...list, refresh },
    openMenu,
    addSupplier: () => go('eventmenu.supplierEdit'),
  }
}
