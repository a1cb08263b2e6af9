/*
 * Lists what clients owe, with totals above and ways into a client's ledger and opening debt.
 * Keyword and filters form the query, and the answer brings both the rows and the summary that the
 * figures are made from. The list loads again when clients or balances go stale.
 */
import { computed, ref } from 'vue'
import { pickClientItem } from '@/domain/goods/pickers/clientItems'
import { pickClient } from '../pickers/clients'
import type { ClientItem } from '@/domain/goods/types'
import { localStore } from '@/foundation/core/keyValueStore'
import { go, useScreen } from '@/foundation/platform'
import { type NumberRange, useFilters, usePagedList } from '@/foundation/widgets'
import { getClientDebts } from '@/domain/ledger/debtApi'
import { editOpeningDebt } from '@/domain/ledger/pickers/openingDebt'
import type { ClientDebtRow } from '@/domain/ledger/types'

interface DebtFilters {
  balance?: NumberRange
  clientItem?: ClientItem | null
  showDebtClient: boolean
}

const TIP_KEY = 'receiptTipNotShow'

export function useClientDebt() {
  const keyword = ref('')
  const filters = useFilters<DebtFilters>(
    () => ({ showDebtClient: false }),
    () => [
      { kind: 'switch', key: 'showDebtClient', label: '只看有欠款的客户' },
      { kind: 'range', key: 'balance', label: '欠款金额', negative: true },
      {
        kind: 'picker',
        key: 'clientItem',
        label: '客户类型',
        pick: (current) => pickClientItem({ selectedId: current?.id }),
        text: (item) => item.name,
      },
    ],
  )

  function query() {
    const { balance, clientItem, showDebtClient } = filters.values.value
    // The range is split into two separate bounds, and an open end stays undefined: a minimum of
    // 100 without a maximum gives `balanceFrom` 100 and no `balanceTo`.
    const bounds = { balanceFrom: balance?.min, balanceTo: balance?.max }
    return { keyword: keyword.value, ...bounds, clientItem: clientItem?.id, showDebtClient }
  }

  const list = usePagedList({ query, load: getClientDebts, key: (client) => client.id })
  useScreen().onStale(['clients', 'balances'], list.reload)

  // Until a summary is there, the first label goes without its number and the amounts are
  // undefined, not 0, so that nobody is shown a false zero.
  const figures = computed(() => {
    const overview = list.summary.value
    return [
      {
        label: overview ? `${overview.debtClientNumber} 位客户欠款` : '客户欠款',
        amount: overview?.debtBalance,
        owed: true,
      },
      { label: '客户预存', amount: overview?.prepaidBalance },
      { label: '应收合计', amount: overview?.totalBalance },
    ]
  })

  // Only the presence of the key counts, not the value stored under it. Closing the tip sets the
  // ref as well, as the store is read just once here.
  const receiptTipNotShow = ref(localStore.get(TIP_KEY) !== undefined)
  function closeTip() {
    receiptTipNotShow.value = true
    localStore.set(TIP_KEY, 'true')
  }

  async function setOpeningDebt() {
    // With exactly one row listed, that client is meant and no picker opens. With none, or two and
    // more, the user picks her, and leaving the picker without a choice edits nothing.
    const [only, another] = list.rows.value
    if (only && !another) return editOpeningDebt(only)
    const picked = await pickClient()
    return picked && editOpeningDebt({ id: picked.val, clientName: picked.text })
  }

  const openLedger = ({ id, clientName, balance }: ClientDebtRow) =>
    go('eventmenu.clientDebtDetail', { oppositeSideId: id, clientName, clientBanlance: balance })

  return {
    keyword,
    filters,
    list,
    figures,
    receiptTipNotShow,
    closeTip,
    setOpeningDebt,
    openLedger,
  }
}
