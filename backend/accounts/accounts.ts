/*
 * Answers the finance pages about settlement accounts, their opening balances and account items.
 * The account list and the balance sums share one filter text and one set of parameters, and both
 * are narrowed to the stores the user may view. Saving and deleting an account first check the
 * stored row against the user's edit scope, then leave the writing to the shared name-table
 * helpers, and last look at what remains. A check that fails ends the call through refuse, so the
 * steps after it do not run. Account items follow the same pattern with a simpler guard of their
 * own.
 */
import { isWithin, within } from '../books/scope'
import { STORES } from '../books/seed/fixed'
import type { AccountItem, AccountSums, SettlementAccount } from '@/domain/accounts/types'
import { balanceAccountId, BUILT_IN_ACCOUNTS } from '../books/documents'
import { accountBalance, findOpeningBalance, setOpeningBalance } from '../books/money'
import { checkNoShopPayment } from '../company/shopPayments'
import { deleteEntry, findEntry, isNameFree, type NameTable, storeEntry } from '../frame/names'
import { type Call, endpoint } from '../frame/area'
import type { Input } from '../frame/input'
import { ok, refuse } from '../frame/replies'
import { readTime } from '../frame/days'
import { readPage } from '../frame/pages'
import { checkAmount } from '../books/amounts'

/**
 * The usedBy query gives a row as soon as one document payment refers to the account. It is a bare
 * existence test, so LIMIT 1 is enough.
 */
const ACCOUNTS: NameTable = {
  table: 'accounts',
  noun: '结算账户',
  maxLength: 30,
  usedBy: 'SELECT 1 FROM documentPayments WHERE accountId = :id LIMIT 1',
}

const ACCOUNT_ITEMS: NameTable = {
  table: 'accountItems',
  noun: '账目类型',
  maxLength: 30,
  usedBy: 'SELECT 1 FROM documents WHERE accountItemId = :id LIMIT 1',
}

/**
 * A parameter that is null makes its half of the condition true. With id null and storeId 3, all
 * accounts of store 3 pass; with both null nothing is filtered out here.
 */
const FILTERED = '(:id IS NULL OR accounts.id = :id) AND (:storeId IS NULL OR storeId = :storeId)'
const filtersOf = (input: Input) => ({ id: input.number('id'), storeId: input.number('storeId') })

/**
 * Requests carry the account's id under different names, so the caller says which one to read:
 * 'id' on saving and deleting, 'accountId' for the opening balance.
 */
const namedAccount = ({ db, input }: Call, field: string) =>
  findEntry<SettlementAccount>(db, ACCOUNTS, input.requiredNumber(field))

/** A client's balance takes no money. */
function checkAnAccountIsLeft({ db }: Call): void {
  // IS NOT treats null as an ordinary value. Were the parameter null, each enabled account would
  // still count, where <> would match no row at all.
  const sql = 'SELECT 1 FROM accounts WHERE status = 1 AND id IS NOT ?'
  if (!db.value(sql, balanceAccountId(db))) refuse('至少要保留一个启用的结算账户')
}

/**
 * Tests the edit scope, while the lists use the view scope, so seeing an account does not mean
 * being able to change it. An account without a store is tested as null.
 */
function checkMayKeep({ user }: Call, storeId?: number | null): void {
  if (!isWithin(user.scope.edit, storeId ?? null)) refuse('不能修改其他门店的结算账户')
}

/**
 * With an id it changes that account; without one it skips the checks on a stored row and adds a
 * new account. On a change both the sent store and the stored one must lie in the edit scope, so
 * nobody moves an account into or out of a store they may not edit.
 */
function saveAccount(call: Call) {
  const { db, input } = call
  // An account of no store is one of the public store's.
  const storeId = input.number('storeId') ?? STORES.public.id
  if (!db.value('SELECT 1 FROM stores WHERE id = ?', storeId)) refuse('门店不存在')
  checkMayKeep(call, storeId)
  if (input.number('id')) {
    const { id, name, storeId: oldStoreId } = namedAccount(call, 'id')
    checkMayKeep(call, oldStoreId)
    // The sent name is trimmed before it is compared, so “A ” sent for a stored “A” is no renaming
    // and a built-in account can still change its other details.
    const isRenamed = input.text('name').trim() !== name
    if (isRenamed && BUILT_IN_ACCOUNTS.includes(name)) refuse(`“${name}”是系统账户，不能改名`)
    // Disabling has to pass the same shop payment check as deleting; an account that stays enabled
    // skips it.
    if (!input.flag('status')) checkNoShopPayment(db, 'accountId', id)
  }
  const saved = storeEntry<SettlementAccount>(
    db,
    ACCOUNTS,
    { id: input.number('id'), name: input.text('name') },
    {
      storeId,
      accountType: input.requiredNumber('accountType'),
      showOrder: input.requiredNumber('showOrder'),
      status: Number(input.flag('status')),
    },
  )
  // Has to follow the write, because it queries the rows as they now stand. Run earlier, it would
  // still count the account that is being disabled.
  checkAnAccountIsLeft(call)
  return ok(saved)
}

function deleteAccount(call: Call) {
  const { id, name, storeId } = namedAccount(call, 'id')
  checkMayKeep(call, storeId)
  if (BUILT_IN_ACCOUNTS.includes(name)) refuse(`“${name}”是系统账户，不能删除`)
  checkNoShopPayment(call.db, 'accountId', id)
  const opening = findOpeningBalance(call.db, id)
  // Only an opening balance of exactly 0 is removed here. Without an opening document the
  // comparison is undefined === 0, which is false, so nothing is deleted.
  if (opening?.realAmount === 0) call.db.run('DELETE FROM documents WHERE id = ?', opening.id)
  deleteEntry(call.db, ACCOUNTS, id)
  checkAnAccountIsLeft(call)
  return ok()
}

/**
 * A cid of 0 marks a system item, which is refused. Without an id the result is undefined: saving
 * goes on with it as a new item, deleting refuses.
 */
function ownItemId({ db, input }: Call): number | undefined {
  const id = input.number('id')
  if (id && findEntry<AccountItem>(db, ACCOUNT_ITEMS, id).cid === 0)
    refuse('系统原有账目类型，不可修改。')
  return id
}

const RIGHT = 'financeManView'

export const accountEndpoints = [
  endpoint('/admin/inner/finance/account/accountListJSON.ac', RIGHT, (call) => {
    const sql = `
      SELECT accounts.*, stores.name AS storeName FROM accounts LEFT JOIN stores ON stores.id = storeId
      WHERE ${FILTERED} AND ${within(call.user.scope.view)}
      ORDER BY status DESC, showOrder, accounts.id`
    return readPage<SettlementAccount>(call, sql, filtersOf(call.input))
  }),
  endpoint('/admin/inner/finance/account/getAccountBalanceSum.ac', RIGHT, ({ db, input, user }) => {
    // status is 1 or 0 and so works as a switch: 100 on an enabled account and 30 on a disabled
    // one give 100 and 30. total() yields 0.0 when no row matches, where sum() would yield null,
    // and rounding to 6 places drops floating-point residue.
    const sql = `
      SELECT count(*) AS totalCount, round(total(balance * status), 6) AS enableTotalBalance,
        round(total(balance * (1 - status)), 6) AS disableTotalBalance
      FROM accounts JOIN accountBalances ON accountId = id 
      WHERE ${FILTERED} AND ${within(user.scope.view)}`
    return ok(db.get<AccountSums>(sql, filtersOf(input)))
  }),
  endpoint('/admin/inner/finance/banlance/banlanceCompanyGet.ac', RIGHT, ({ db }) =>
    db.all('SELECT * FROM accountBalances'),
  ),
  endpoint('/admin/inner/finance/account/accountNameIsUnique.ac', RIGHT, ({ db, input }) => ({
    isValid: isNameFree(db, ACCOUNTS, {
      id: input.number('accountId'),
      name: input.text('newName'),
    }),
  })),
  endpoint('/admin/inner/finance/account/accountSaveOrUpdate.ac', RIGHT, saveAccount),
  endpoint('/admin/inner/finance/account/accountDelete.ac', RIGHT, deleteAccount),

  endpoint('/admin/inner/finance/banlance/record/getAccountBalanceInit.ac', RIGHT, (call) => {
    const { id } = namedAccount(call, 'accountId')
    const opening = findOpeningBalance(call.db, id)
    // Without an opening document the amount reads 0, while time and remark stay undefined.
    return ok({
      balance: accountBalance(call.db, id),
      initAmount: opening?.realAmount ?? 0,
      initTime: opening?.businessTime,
      initRemark: opening?.remark,
    })
  }),
  endpoint('/admin/inner/finance/banlance/record/updateAccountBalanceInit.ac', RIGHT, (call) => {
    const { db, input, user } = call
    const amount = checkAmount(db, input.requiredNumber('initAmount'))
    const details = { businessTime: readTime(input, 'initTime'), remark: input.text('initRemark') }
    setOpeningBalance(db, namedAccount(call, 'accountId').id, amount, user, details)
    return ok()
  }),

  endpoint('/admin/inner/finance/accountItem/accountItemListJSON.ac', RIGHT, (call) => {
    const sql = 'SELECT * FROM accountItems ORDER BY cid DESC, id'
    return readPage<AccountItem>(call, sql, {})
  }),
  endpoint('/admin/inner/finance/accountItem/accountItemSaveOrUpdate.ac', RIGHT, (call) => {
    // ownItemId runs before anything is stored, so a system item is refused untouched.
    const naming = { id: ownItemId(call), name: call.input.text('name') }
    const isEnable = Number(call.input.flag('isEnable'))
    return ok(storeEntry<AccountItem>(call.db, ACCOUNT_ITEMS, naming, { isEnable }))
  }),
  endpoint('/admin/inner/finance/accountItem/accountItemDelete.ac', RIGHT, (call) => {
    deleteEntry(call.db, ACCOUNT_ITEMS, ownItemId(call) ?? refuse('缺少参数 id'))
    return ok()
  }),
]
