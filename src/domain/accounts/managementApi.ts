/*
 * Holds the requests behind the account screens: pages, sums, balances, single accounts, saving,
 * deletion and opening balances. Reads go straight to the back end. Each write passes through
 * `changingAccounts`, which drops the cached account lists and marks accounts stale, so open
 * screens load again.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  listOf,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { withId } from '@/foundation/core/http/identified'
import { preciseBeijingTime } from '@/foundation/core/time/dates'
import { markStale } from '@/foundation/platform'
import type { EnteredOpening } from './openingBalance/openingBalanceCtrl'
import type { AccountSums, OpeningBalance, SettlementAccount } from './types'

/**
 * A draft has no id until the account exists, and its order may be null while the field is empty.
 */
export type AccountDraft = Omit<SettlementAccount, 'id' | 'showOrder'> & {
  id?: number
  showOrder?: number | null
}

export interface AccountQuery {
  id?: number
  storeId?: number
}

export async function getAccountPage(page: number, query: AccountQuery) {
  const path = '/admin/inner/finance/account/accountListJSON.ac'
  const reply = unlessRefused(
    await diraServices.postEncode<RowsPage<SettlementAccount>>(path, { page, ...query }),
  )
  return pageOf(reply, withId)
}

export const getAccountBalanceSum = async (query: AccountQuery) =>
  accepted(
    await diraServices.postEncode<Envelope<AccountSums>>(
      '/admin/inner/finance/account/getAccountBalanceSum.ac',
      { ...query },
    ),
  )

/** Gives the balance of any account: 0 for one that the back end does not list. */
export async function getAccountBalances() {
  type Balances = { accountId: number; balance: number }[]
  const reply = await diraServices.post<Balances>(
    '/admin/inner/finance/banlance/banlanceCompanyGet.ac',
  )
  const balances = listOf(reply)
  // The returned function searches the one reply already received, so a whole page of rows costs a
  // single request.
  return (id: number) => balances.find(({ accountId }) => accountId === id)?.balance ?? 0
}

export async function getAccount(id: number): Promise<SettlementAccount> {
  const path = '/admin/inner/finance/account/accountListJSON.ac'
  // Uses the list's path with the id as a query parameter and takes the first row; an empty result
  // means that the account is gone.
  const reply = await diraServices.post<RowsPage<SettlementAccount>>(path, undefined, {
    params: { id },
  })
  const [account] = pageOf(unlessRefused(reply), withId).rows
  if (!account) throw new RequestError('refused', { message: '该结算账户已被删除' })
  return account
}

export async function accountNameIsUnique({ id, name }: AccountDraft): Promise<boolean> {
  // An existing account sends its id along with the name; a new one sends the name alone.
  const form = { newName: name, ...(id && { accountId: id }) }
  const path = '/admin/inner/finance/account/accountNameIsUnique.ac'
  // Only an explicit false counts as taken; a reply without `isValid` passes as unique.
  return (await diraServices.postEncode<{ isValid: boolean }>(path, form)).isValid !== false
}

/** Even when the answer is lost, every chooser reads the accounts anew. */
async function changingAccounts(request: Promise<Envelope<unknown>>) {
  try {
    // The `await` matters: without it `finally` would run before the request had settled, and a
    // list read meanwhile could put the old accounts back in the cache.
    return await request
  } finally {
    // Both cached lists go before the mark is set, since a screen that reloads on the mark would
    // otherwise read the old rows.
    diraServices.httpCacheGet.remove(HttpActionConstant.ALLACCOUNT)
    diraServices.httpCacheGet.remove(HttpActionConstant.ALLACCOUNTBYCOMSTORE)
    markStale('accounts')
  }
}

export const accountSaveOrUpdate = (account: AccountDraft, ticket: SaveTicket) =>
  changingAccounts(
    diraServices.post('/admin/inner/finance/account/accountSaveOrUpdate.ac', account, { ticket }),
  )

export const accountDelete = (id: number, ticket: SaveTicket) =>
  changingAccounts(
    diraServices.post('/admin/inner/finance/account/accountDelete.ac', undefined, {
      params: { id },
      ticket,
    }),
  )

/**
 * Gives an empty object when the reply carries none, so callers can spread it or read its fields
 * without a check.
 */
export async function getAccountBalanceInit(accountId: number) {
  type Reply = Envelope<(OpeningBalance & { balance?: number }) | undefined>
  const path = '/admin/inner/finance/banlance/record/getAccountBalanceInit.ac'
  return (
    unlessRefused(await diraServices.post<Reply>(path, undefined, { params: { accountId } }))
      .object ?? {}
  )
}

export async function updateAccountBalanceInit(
  accountId: number,
  opening: EnteredOpening,
  ticket: SaveTicket,
) {
  // The converted time must follow the spread, because it replaces the number of the same name.
  const form = { accountId, ...opening, initTime: preciseBeijingTime(opening.initTime) }
  const path = '/admin/inner/finance/banlance/record/updateAccountBalanceInit.ac'
  // An opening balance counts as a change of accounts too, which makes the detail and list screens
  // reload.
  accepted(await changingAccounts(diraServices.postEncode(path, form, { ticket })))
}
