/*
 * Lets the user choose a settlement account or an account item. Both pickers hand `chooseOne` a
 * loader instead of finished rows, and identify a row by its id.
 */
import { chooseOne } from '@/widgets'
import { getAccounts, getOfferedAccountItems } from '../accountApi'
import { accountsOfStore } from '../rules/accounts'

/** A settlement account; with `storeId`, one that serves that shop. */
export function pickAccount({
  selectedId,
  storeId,
}: { selectedId?: number; storeId?: number } = {}) {
  return chooseOne({
    title: '选择结算账户',
    emptyText: '没有可用的结算账户',
    // Without `storeId` the filter takes shop 0, so every enabled account is offered.
    items: async () => accountsOfStore(await getAccounts(), storeId),
    key: (account) => account.id,
    text: (account) => account.name,
    selected: selectedId,
  })
}

export function pickAccountItem({ selectedId }: { selectedId?: number } = {}) {
  return chooseOne({
    title: '选择账目类型',
    emptyText: '没有可用的账目类型',
    items: getOfferedAccountItems,
    key: (item) => item.id,
    text: (item) => item.name,
    selected: selectedId,
  })
}
