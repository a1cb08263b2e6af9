import {
  diraServices,
  HttpActionConstant,
  type OptionListPage,
  pageOf,
  RequestError,
  type RowsPage,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { withId, withIds } from '@/foundation/core/http/identified'
import { accountsOfStore } from './rules/accounts'
import type { Sent } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { ACCOUNT_ITEM_ID, type AccountItem, type SettlementAccount } from './types'

const { opening, discount, deposit, commission, transfer } = ACCOUNT_ITEM_ID

/** Only the system books to these. */
const SYSTEM_ITEM_IDS: number[] = [opening, discount, commission, transfer]

const rowsOf = <Row extends SettlementAccount | AccountItem>(reply: Sent<RowsPage<Row>>) =>
  pageOf(unlessRefused(reply), withId).rows

async function cachedAccounts(path: string): Promise<SettlementAccount[]> {
  return rowsOf(await diraServices.httpCacheGet.get<RowsPage<SettlementAccount>>(path))
}

/** The accounts of the user's stores. */
export const getAccounts = () => cachedAccounts(HttpActionConstant.ALLACCOUNTBYCOMSTORE)

/** The same after somebody else may have changed them. */
export function getAccountsAnew() {
  diraServices.httpCacheGet.remove(HttpActionConstant.ALLACCOUNTBYCOMSTORE)
  return getAccounts()
}

/** Also the disabled ones and those of other stores, for filters and for old records. */
export const getAllAccounts = () => cachedAccounts(HttpActionConstant.ALLACCOUNT)

/** Those whose records the user may search. */
export async function getSearchAccounts(): Promise<SettlementAccount[]> {
  const params = { filterComStore: 2 }
  type Reply = RowsPage<SettlementAccount>
  return rowsOf(await diraServices.get<Reply>(HttpActionConstant.ALLACCOUNT, { params }))
}

/** The accounts by which a report can be narrowed. */
export const getReportAccounts = () =>
  allPages(async (page) => {
    type Reply = OptionListPage<{ id: number; text: string }>
    const path = '/admin/inner/finance/account/accountListSelectJSON.ac'
    const reply = await diraServices.postEncode<Reply>(path, { page })
    const { optionList, totalPage } = unlessRefused(reply)
    if (!optionList) throw new RequestError('badReply', { message: '获取账户信息错误' })
    const rows = withIds(optionList.map(({ id, text }) => ({ id, name: text })))
    return { rows, total: totalPage ?? 0 }
  })

export async function getAccountItems(): Promise<AccountItem[]> {
  type Reply = RowsPage<AccountItem>
  return rowsOf(await diraServices.httpCacheGet.get<Reply>(HttpActionConstant.ALLACCOUNTITEM))
}

/** What a new entry can start with. Of a list that cannot be read, the user chooses by hand. */
export async function getFirstChoices() {
  const [accounts = [], items = []] = await Promise.all([
    unlessFailed(getAccounts()),
    unlessFailed(getOfferedAccountItems()),
  ])
  return { accounts: accountsOfStore(accounts), items }
}

/** Finds the account and the item that a record names by id. A list that cannot be read finds none. */
export async function getAccountFinder() {
  const [accounts, items] = await Promise.all([
    unlessFailed(getAllAccounts()),
    unlessFailed(getAccountItems()),
  ])
  return {
    accountOf: (id?: number | null) => accounts?.find((account) => account.id === id),
    accountItemOf: (id?: number | null) => items?.find((item) => item.id === id),
  }
}

/**
 * The items that a user may book an other cost or a receipt to. An entry starts with the first, so the
 * one that turns every receipt into a deposit comes last.
 */
export async function getOfferedAccountItems(): Promise<AccountItem[]> {
  const items = (await getAccountItems()).filter(
    ({ id, isEnable }) => isOn(isEnable) !== false && !SYSTEM_ITEM_IDS.includes(id),
  )
  const isDeposit = ({ id }: AccountItem) => id === deposit
  return [...items.filter((item) => !isDeposit(item)), ...items.filter(isDeposit)]
}
