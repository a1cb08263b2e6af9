/*
 * Offers the choosers for accounts and account items, in one form for entries and another for
 * filters. Entry choosers list what can be booked to now and may link to the managing screen;
 * filter choosers have no such link and leave nothing out of the list they are given.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { isStopped } from '@/foundation/core/numbers/flags'
import { go } from '@/foundation/platform'
import { chooseOne } from '@/foundation/widgets'
import { getAccountItems, getAccounts, getOfferedAccountItems } from '../api'
import { accountsOfStore } from '../rules/accounts'
import type { AccountItem, SettlementAccount } from '../types'

/** Whoever may keep accounts and their items can go to that list, and choose on coming back. */
const manageIn = (list: 'eventmenu.accountList' | 'eventmenu.accountItemList') =>
  getUserAccResource('financeManView') ? () => go(list) : undefined

/** A settlement account; with `storeId`, one that serves that shop. */
export function pickAccount({
  selectedId,
  storeId,
}: { selectedId?: number; storeId?: number } = {}) {
  return chooseOne({
    title: '选择结算账户',
    emptyText: '没有可用的结算账户',
    // With shop 3 this keeps enabled accounts of shop 3 and those with store 0 or none, but not
    // those of shop 4. Without a shop it keeps every enabled account.
    items: async () => accountsOfStore(await getAccounts(), storeId),
    key: (account) => account.id,
    text: (account) => account.name,
    selected: selectedId,
    manage: manageIn('eventmenu.accountList'),
  })
}

/**
 * Just the fields that the chooser reads, so lists with fewer details than a full account fit too.
 */
type FilterAccount = Pick<SettlementAccount, 'id' | 'name' | 'status'>

/** The field `account` of a filter panel. */
export function accountFilter<Account extends FilterAccount>(items: () => Promise<Account[]>) {
  const pick = (selected?: { id: number }) =>
    chooseOne({
      title: '选择结算账户',
      items,
      key: (account) => account.id,
      text: (account) => account.name,
      // Stopped accounts stay in the list with a note, so records made with them can still be
      // found.
      note: (account) => (isStopped(account) ? '已停用' : undefined),
      selected: selected?.id,
    })
  const text = ({ name }: { name: string }) => name
  // `as const` keeps the key as the literal `account` in the type, not as any string.
  return { kind: 'picker', key: 'account', label: '结算账户', pick, text } as const
}

const itemRows = {
  title: '选择账目类型',
  emptyText: '没有可用的账目类型',
  key: (item: AccountItem) => item.id,
  text: (item: AccountItem) => item.name,
}

interface AccountItemPicker {
  selectedId?: number
  /** Those that a user may book to, unless given. */
  items?: () => Promise<AccountItem[]>
}

export const pickAccountItem = ({
  selectedId,
  items = getOfferedAccountItems,
}: AccountItemPicker = {}) =>
  chooseOne({
    ...itemRows,
    items,
    selected: selectedId,
    manage: manageIn('eventmenu.accountItemList'),
  })

/**
 * Takes the full item list, including disabled and system items, because existing records may
 * carry them.
 */
export const pickFilterAccountItem = (selected?: { id: number }) =>
  chooseOne({ ...itemRows, items: getAccountItems, selected: selected?.id })
