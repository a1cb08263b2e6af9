/*
 * Backs the list of client point rules, loading them together with the client items. A new rule is
 * first created through the API and then opened in the same editor as an existing one. The menu's
 * two bulk recalculations run only after a confirmation.
 */
import { unlessFailed } from '@/foundation/core/http'
import {
  go,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { showMenu } from '@/foundation/widgets'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { addPointRule, getPointRules, recalculate } from './api'
import type { ClientPointRule } from '../types'

const QUESTIONS = {
  initCustomerPoint:
    '计算积分时，将根据客户当前累计的消费金额和当前换算关系设置积分，并更新客户的分类和折扣。确定要为所有客户初始化积分吗？',
  refreshClientItemAndDiscount: '确定要根据客户的积分刷新客户分类和默认折扣吗？',
}

/**
 * The keys of QUESTIONS are also the actions sent to the back end, so renaming one changes the
 * request.
 */
async function askAndRecalculate(action: keyof typeof QUESTIONS) {
  if (await showConfirm(QUESTIONS[action], { danger: true })) {
    toastShow(await withSpinner(recalculate(action)))
  }
}

export function useClientPointList() {
  const load = useLoad(async () => {
    const [rules, items] = await Promise.all([getPointRules(), unlessFailed(getClientItems())])
    return { rules, items }
  })
  useScreen().onStale('pointRules', load.reload)
  const { saving, run } = useSave()

  function edit(rule: ClientPointRule, isNew?: true) {
    // The editor gets the other rules besides its own: of rules 1, 2 and 3, editing 2 hands over 1
    // and 3. Before the list has loaded it gets none.
    const others = load.data.value?.rules.filter(({ id }) => id !== rule.id) ?? []
    return go('eventmenu.clientPointEdit', { rule, others, isNew })
  }

  const add = () =>
    run(async (ticket) => {
      const rule = await addPointRule(ticket)
      // Without a rule in the reply, no editor opens.
      return rule && edit(rule, true)
    })

  const openMenu = (tap: Event) =>
    showMenu(tap, [
      { text: '初始化客户积分', run: () => askAndRecalculate('initCustomerPoint') },
      { text: '刷新分类和折扣', run: () => askAndRecalculate('refreshClientItemAndDiscount') },
    ])

  return { load, saving, add, edit, openMenu }
}
