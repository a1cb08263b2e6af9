import { computed, shallowRef } from 'vue'
import { getAccounts, getAccountsAnew } from '@/domain/accounts/api'
import { pickAccount } from '@/domain/accounts/pickers'
import { accountsOfStore } from '@/domain/accounts/rules/accounts'
import type { SettlementAccount } from '@/domain/accounts/types'
import type { CombinedPay } from '../rules/payments'
import { moneyAccounts, withBalanceOf } from '../rules/payWays'
import type { LastChoices } from './lastChoices'
import type { EditedDocument } from './types'
import type { Heading } from './useHeading'

/** The accounts that the warehouse's shop can book a payment in. */
export function usePayAccounts(
  { opening, heading }: EditedDocument & { heading: Heading },
  lastChoices: LastChoices,
) {
  // Who may see no accounts leaves the document those that it came with.
  const own = opening.payments.flatMap(({ accountId: id, accountName: name }) =>
    id ? [{ id, name }] : [],
  )
  const { totalAccounts: seen } = opening.lists
  const totalAccounts = shallowRef<SettlementAccount[]>(seen.length > 0 ? seen : own)
  const storeId = computed(() => heading.depot.value?.storeId)
  const all = computed(() =>
    withBalanceOf(opening.payments, accountsOfStore(totalAccounts.value, storeId.value)),
  )
  /** Without the client's balance, which pays only where the user says so. */
  const money = computed(() => moneyAccounts(all.value))

  return {
    storeId,
    all,
    money,
    usual: () => lastChoices.getLastAccount(money.value),
    usualBeside({ accountId }: CombinedPay) {
      const others = money.value.filter(({ id }) => id !== accountId)
      return lastChoices.getLastOtherAccount(others.length > 0 ? others : money.value)
    },
    async choose({ accountId }: CombinedPay) {
      const selectedId = accountId || undefined
      const account = await pickAccount({ selectedId, storeId: storeId.value })
      // The chooser leads to the list of accounts, where she may have added this one.
      totalAccounts.value = await getAccounts().catch(() => totalAccounts.value)
      return account
    },
    async readAnew() {
      totalAccounts.value = await getAccountsAnew()
    },
  }
}
