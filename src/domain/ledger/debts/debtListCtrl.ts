/*
 * Runs a searchable list of the parties of one kind with what they owe. Keyword and filters flow
 * through `query` into the paged list, whose summary feeds the `figures` above it. A stale mark on
 * the balances, or on what the kind names in `staleWith`, reloads the list.
 */
import { computed, ref } from 'vue'
import { identified } from '@/foundation/core/http/identified'
import { besideMovements } from '@/foundation/core/numbers/money'
import { useScreen } from '@/foundation/platform'
import { type NumberRange, useFilters, usePagedList } from '@/foundation/widgets'
import type { DebtQuery, PartyKind } from '../partyKind'
import { editOpeningDebt } from '../pickers/openingDebt'
import type { Named } from '../types'

interface DebtFilters {
  balance?: NumberRange
  category?: Named | null
  onlyOwing: boolean
}

export function useDebtList(kind: PartyKind) {
  const { texts, debts } = kind
  const { category } = debts
  const keyword = ref('')
  // A kind without `debts.category` leaves undefined in place of the category picker.
  const filters = useFilters<DebtFilters>(
    () => ({ onlyOwing: false }),
    () => [
      { kind: 'switch', key: 'onlyOwing', label: `只看有欠款的${texts.noun}` },
      { kind: 'range', key: 'balance', label: '欠款金额', negative: true },
      category && {
        kind: 'picker',
        key: 'category',
        label: category.label,
        pick: (current) => category.pick(current?.id),
        text: ({ name }) => name,
      },
    ],
  )

  function query(): DebtQuery {
    const { balance, category, onlyOwing } = filters.values.value
    // Either bound may be missing, and is then undefined in the query.
    const bounds = { balanceFrom: balance?.min, balanceTo: balance?.max }
    return { keyword: keyword.value, ...bounds, categoryId: category?.id, onlyOwing }
  }

  const list = usePagedList({ query, load: debts.createLoad(), key: (party) => party.id })
  useScreen().onStale(['balances', debts.staleWith], list.reload)

  // Until a summary is there, amounts and the count of debtors are undefined, so the label
  // function has to cope with that.
  const figures = computed(() => {
    const { debtors, owed, prepaid } = list.summary.value?.figures ?? {}
    return [
      { label: debts.owedLabel(debtors), amount: owed, money: true, owed: true },
      { label: texts.prepaid, amount: prepaid, money: true },
      { label: `${texts.due}合计`, text: besideMovements(list.summary.value?.totalBalance) },
    ]
  })

  async function setOpeningDebt() {
    // Two rows are enough to know whether the search hit exactly one party. With a keyword and one
    // row, that party is taken without asking. With one row but no keyword, `kind.pick` is asked
    // and given its id; with two or more it gets none.
    const [first, another] = list.rows.value
    const only = another ? undefined : first
    const party = only && keyword.value ? identified(only, 'id') : await kind.pick(only?.id)
    // A cancelled choice ends here, and nothing is edited.
    return party && editOpeningDebt(kind, party)
  }

  return { keyword, query, filters, list, figures, setOpeningDebt }
}
