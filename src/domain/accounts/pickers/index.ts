import { chooseOne } from '@/foundation/widgets'
import { getAccountItems, getAccounts, getOfferedAccountItems } from '../api'
import { accountsOfStore } from '../rules/accounts'
import type { AccountItem, SettlementAccount } from '../types'

/** A settlement account; with `storeId`, one that serves that shop. */
export function pickAccount({
  selectedId,
  storeId,
}: { selectedId?: number; storeId?: number } = {}) {
  return chooseOne({
    title: '选择结算账户',
    emptyText: '没有可用的结算账户',
    items: async () => accountsOfStore(await getAccounts(), storeId),
    key: (account) => account.id,
    text: (account) => account.name,
    selected: selectedId,
  })
}

type FilterAccount = Pick<SettlementAccount, 'id' | 'name'> & { status?: number }

/** The field `account` of a filter panel. */
export function accountFilter<Account extends FilterAccount>(items: () => Promise<Account[]>) {
  const pick = (selected?: { id: number }) =>
    chooseOne({
      title: '选择结算账户',
      items,
      key: (account) => account.id,
      text: (account) => account.name,
      note: (account) => ((account.status ?? 1) === 1 ? undefined : '已停用'),
      selected: selected?.id,
    })
  const text = ({ name }: { name: string }) => name
  return { kind: 'picker', key: 'account', label: '结算账户', pick, text } as const
}

interface AccountItemPicker {
  selectedId?: number
  /** Those that a user may book to, unless given. */
  items?: () => Promise<AccountItem[]>
}

export function pickAccountItem({
  selectedId,
  items = getOfferedAccountItems,
}: AccountItemPicker = {}) {
  return chooseOne({
    title: '选择账目类型',
    emptyText: '没有可用的账目类型',
    items,
    key: (item) => item.id,
    text: (item) => item.name,
    selected: selectedId,
  })
}

export const pickFilterAccountItem = (selected?: { id: number }) =>
  pickAccountItem({ selectedId: selected?.id, items: getAccountItems })
