import { checkRight, defineWindow } from '@/foundation/platform'
import type { ChosenRoute } from '../routes/types'

const openRoutePicker = defineWindow(() => import('../routes/RoutePicker.vue'))

const ACTIONS = { logisticsRouteView: '查看', logisticsRouteDelete: '删除' }

export const checkRouteRight = (right: keyof typeof ACTIONS) =>
  checkRight(right, { alert: `权限不足，请联系管理员授予权限“系统-线路管理-${ACTIONS[right]}”` })

export interface RoutePickerConfig {
  title?: string
  placeholder?: string
  hideConfig?: Partial<Record<'addBtn' | 'deleteBtn' | 'editBtn' | 'hideStopRoute', boolean>>
}

/**
 * Answers the ticked routes. When the user leaves without confirming, it answers nothing, unless one
 * of the given routes was renamed or deleted meanwhile: then they come back as they now are.
 */
export async function openSelectRouteModal(
  selectList: readonly ChosenRoute[],
  config: RoutePickerConfig = {},
): Promise<ChosenRoute[] | undefined> {
  if (!checkRouteRight('logisticsRouteView')) return undefined
  let changed: ChosenRoute[] | undefined
  function onChanged(id: number, renamed?: ChosenRoute) {
    const given = changed ?? selectList
    if (given.some((route) => route.id === id))
      changed = given.flatMap((route) => (route.id === id ? (renamed ?? []) : route))
  }
  return (await openRoutePicker({ ...config, selectList, onChanged })) ?? changed
}
