/*
 * Drives the client list on which many clients are ticked and then changed at once. The search
 * supplies the rows, while the ticks live in the caller's set and so survive a new search. Both
 * batch changes check for ticks first and end in the same confirm-and-run step, which empties the
 * set.
 */
import { computed } from 'vue'
import { getUserAccResource } from '@/core/appContext'
import { showConfirm, toastShow, withSpinner } from '@/platform'
import { showActions } from '@/widgets'
import { batchUpdateClientItem, batchUpdateClientShopVisible } from '../api'
import { pickClientItem } from '../pickers/clientItems'
import type { ClientListRow } from '../types'
import { useClientSearch, type SearchStart } from './useClientSearch'

export interface ClientBatchProps {
  start: SearchStart
  /** The ticked clients, in the order of ticking. They need not be among the rows that are shown. */
  selectClientIds: Set<number>
}

/**
 * `selectClientIds` must be a reactive set, since `isAll` and `selected` are computed from it.
 */
export function useClientBatch({ start, selectClientIds }: ClientBatchProps) {
  const search = useClientSearch(start)
  const { rows } = search.list

  const has = ({ clientId }: ClientListRow) => selectClientIds.has(clientId)
  // `every` is true for an empty list, hence the length check.
  const isAll = computed(() => rows.value.length > 0 && rows.value.every(has))

  function toggle({ clientId }: ClientListRow) {
    // `delete` tells whether the id was there, so one call both tests and unticks.
    if (!selectClientIds.delete(clientId)) selectClientIds.add(clientId)
  }

  function toggleAll() {
    // With A ticked among A, B and C, only B and C are toggled. Toggling all three would untick A.
    const changing = isAll.value ? rows.value : rows.value.filter((row) => !has(row))
    changing.forEach(toggle)
  }

  function hasTicks(): boolean {
    if (selectClientIds.size === 0) toastShow('请选择客户再进行操作！')
    return selectClientIds.size > 0
  }

  async function confirmAndRun(question: string, update: (ids: number[]) => Promise<string>) {
    // Declining keeps the ticks, as this return comes before the `try`.
    if (!(await showConfirm(question))) return
    try {
      toastShow(await withSpinner(update([...selectClientIds])))
    } finally {
      // Runs after a failed update too, so a retry needs new ticks.
      selectClientIds.clear()
      search.searchKey.value = ''
    }
  }

  async function changeClientItem() {
    if (!hasTicks()) return
    if (!getUserAccResource('editClientItemType'))
      return toastShow('权限不足，请联系贵公司负责人授权!')
    const item = await pickClientItem()
    if (!item) return
    await confirmAndRun(`确认将客户分类修改为【${item.name}】`, (ids) =>
      batchUpdateClientItem(ids, item.id),
    )
  }

  const shopVisibility = (verb: string, viewShopState: 0 | 1) => ({
    text: `${verb}访问微商城/商品云相册`,
    run: () =>
      confirmAndRun(`确认${verb}所选客户访问微商城/商品云相册?`, (ids) =>
        batchUpdateClientShopVisible(ids, viewShopState),
      ),
  })

  return {
    search,
    selection: { selected: computed(() => [...selectClientIds]), isAll, has, toggle, toggleAll },
    changeClientItem,
    changeShopVisibility: () =>
      hasTicks() && showActions([shopVisibility('允许', 1), shopVisibility('禁止', 0)]),
  }
}
