/*
 * Drives a paged, searchable list of delivery routes in which several can be ticked, and lets
 * routes be added, edited and deleted from the same place. The ticks are kept apart from the
 * loaded rows and start from the caller's selection. A rename or a deletion is carried into the
 * ticks, told to the caller through `onChanged`, and then shown in the list.
 */
import { ref } from 'vue'
import { isStopped } from '@/foundation/core/numbers/flags'
import { defineWindow, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { createTicks, usePagedList } from '@/foundation/widgets'
import { checkRouteRight, type RoutePickerConfig } from '../pickers/routes'
import { deleteLogisticsRouteById, queryLogisticsRouteList } from './api'
import type { ChosenRoute, LogisticsRoute } from './types'

const openRouteForm = defineWindow(() => import('./RouteForm.vue'))

export interface RoutePickerProps extends RoutePickerConfig {
  selectList: readonly ChosenRoute[]
  /** A route was renamed, or else deleted. */
  onChanged: (id: number, renamed?: ChosenRoute) => void
}

export function useRoutePicker({ selectList, hideConfig, onChanged }: RoutePickerProps) {
  const keyword = ref('')
  const { hideStopRoute } = hideConfig ?? {}
  const list = usePagedList({
    query: () => keyword.value,
    async load(page, name) {
      const found = await queryLogisticsRouteList({ page, pageSize: 20, name })
      // Stopped routes are dropped after the page has arrived, so a page can show fewer than the
      // 20 rows that were asked for.
      const rows = found.rows.filter((route) => !hideStopRoute || !isStopped(route))
      return { ...found, rows }
    },
    key: (route) => route.id,
  })
  const ticked = createTicks<ChosenRoute>()
  for (const route of selectList) ticked.set(route.id, route)

  function toggle({ id, name }: LogisticsRoute) {
    // Where `delete` finds a tick to remove, the toggle is done; only otherwise is one set.
    if (!ticked.delete(id)) ticked.set(id, { id, name })
  }

  async function add() {
    await openRouteForm({ route: { name: keyword.value, status: 1 } })
    await list.reload()
  }

  async function edit(route: LogisticsRoute) {
    const { id } = route
    const name = await openRouteForm({ route })
    // Without the `has` check, renaming a route that is not ticked would tick it.
    if (name && ticked.has(id)) ticked.set(id, { id, name })
    if (name) onChanged(id, { id, name })
    await list.reload()
  }

  async function remove({ id }: LogisticsRoute) {
    if (!checkRouteRight('logisticsRouteDelete')) return
    const question = '线路删除后，已绑定的客户和员工将自动解除绑定，是否确定删除？'
    if (!(await showConfirm(question, { danger: true }))) return
    await withSpinner(deleteLogisticsRouteById(id))
    toastShow('删除成功')
    ticked.delete(id)
    onChanged(id)
    list.remove(id)
  }

  return { keyword, list, ticked, toggle, add, edit, remove }
}
