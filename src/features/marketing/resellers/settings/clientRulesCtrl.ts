/*
 * Keeps two lists of switchable rules side by side, one of client categories and one of single
 * clients. Both come from useRuleList and differ in their query, key and requests. The current tab
 * decides which of them the bulk menu switches.
 */
import { ref, shallowRef } from 'vue'
import { showClientItemMenu } from '@/domain/goods/pickers/clientItems'
import type { ClientItem } from '@/domain/goods/types'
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

  /** They come all at once. */
  const categories = useRuleList<JxDistributionMemberItem, object>({
    kind: 'category',
    query: () => ({}),
    // The whole answer poses as the only page, so it fits the paged list and a run over
    // everything.
    load: async () => ({ rows: await getCategoryRules(), total: 1 }),
    key: ({ clientItemId }) => clientItemId,
    switchOne: (row, reload) => switchCategories([row], reload),
    // The query and the flag can be ignored, since toggleAll has already written the new enable
    // into each row.
    switchPage: (_query, _enable, rows, reload) => switchCategories(rows, reload),
  })

  const searchKey = ref('')
  const clientItem = shallowRef<ClientItem>()
  const clients = useRuleList<JxDistributionMember, { clinetItemId?: number; searchKey: string }>({
    kind: 'client',
    // Read anew for each request; without a chosen category the id is undefined.
    query: () => ({ clinetItemId: clientItem.value?.id, searchKey: searchKey.value }),
    load: getMemberRules,
    key: ({ clientId }) => clientId,
    switchOne: switchMember,
    switchPage: switchMemberPage,
  })

  function openAll() {
    // Chosen when the menu opens. Any tab other than clients means the categories.
    const { toggleAll } = tab.value === 'clients' ? clients : categories
    return showActions([
      { text: '全部启用', run: () => toggleAll(1) },
      { text: '全部停用', run: () => toggleAll(0) },
    ])
  }

  const chooseClientItem = (tap: Event) =>
    showClientItemMenu(tap, clientItem.value?.id, (item) => (clientItem.value = item))

  return { tab, categories, clients, openAll, searchKey, clientItem, chooseClientItem }
}
