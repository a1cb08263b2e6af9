import { ref, shallowRef } from 'vue'
import { showClientItemMenu } from '@/domain/goods/pickers/clientItems'
import type { ClientItem } from '@/domain/goods/types'
import { useLoad, useSave, withSpinner } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import {
  getCategoryRules,
  getMemberRules,
  switchCategories,
  switchMember,
  switchMemberPage,
} from '../api'
import type { JxDistributionMember, JxDistributionMemberItem } from '../types'
import { useRuleList } from './useRuleList'

/** Who may earn commissions: by their client type, and one by one. */
export function useClientRules() {
  const tab = ref('categories')

  const categories = useLoad(getCategoryRules)
  const { run } = useSave()

  /** The list is read anew, so a refused switch goes back. */
  const updateDistributionClientList = (rows: JxDistributionMemberItem[], isOn: boolean) =>
    run(async () => {
      const changed = rows.map((row) => ({ ...row, enable: isOn ? (1 as const) : (0 as const) }))
      try {
        await withSpinner(switchCategories(changed, () => undefined))
      } finally {
        await categories.reload()
      }
    })

  const searchKey = ref('')
  const clientItem = shallowRef<ClientItem>()
  const { list, toggle, toggleAll } = useRuleList<
    JxDistributionMember,
    { clinetItemId?: number; searchKey: string }
  >({
    query: () => ({ clinetItemId: clientItem.value?.id, searchKey: searchKey.value }),
    load: getMemberRules,
    key: ({ clientId }) => clientId,
    switchOne: switchMember,
    switchPage: switchMemberPage,
  })

  const openAll = () => {
    const switchAll = (isOn: boolean) =>
      tab.value === 'clients'
        ? toggleAll(isOn ? 1 : 0)
        : updateDistributionClientList(categories.data.value ?? [], isOn)
    return showActions([
      { text: '全部启用', run: () => switchAll(true) },
      { text: '全部停用', run: () => switchAll(false) },
    ])
  }

  const chooseClientItem = (tap: Event) =>
    showClientItemMenu(tap, clientItem.value?.id, (item) => (clientItem.value = item))

  return {
    tab,
    categories,
    updateDistributionClientList,
    openAll,
    searchKey,
    clientItem,
    chooseClientItem,
    list,
    toggle,
  }
}
