/*
 * Checks and writes a client as she is sent, along with her points and opening debt. `storeClient`
 * completes the sent record from the stored one with `columnsOf`, then compares the two in
 * `checkRights`, so that a user needs rights only for what really changes. After that
 * `checkValues` tests the contents, and only then is anything written. Points and opening debt are
 * stored by calls of their own, which need the client's id and thus come after it.
 */
import type { ClientVO } from '@/features/clients/types'
import { CLIENT_COLUMNS, readClient, setClientScore, type ClientRow } from '../../books/clients'
import { findOpeningDebt, setOpeningDebt } from '../../books/money'
import { requireRight, type Call, type User } from '../../frame/area'
import { type RowOf, textsOf, trimmed } from '../../frame/columns'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { sentOpeningDebt } from '../../ledger/openingDebt'
import { creditPeriodColumns, keepSettlementDates } from './creditPeriods'
import { clientAuthInfoOf, hidesNumbers } from './read'
import { setClientTags } from '../tags'

const MAX_NAME_LENGTH = 50
const MAIN_STORE = 1

/**
 * An empty number is never taken, as many clients may have none. `clientId` leaves the client
 * herself out of the search.
 */
export const isNumberTaken = (db: Database, cellphone: string, clientId = 0) =>
  !!cellphone &&
  !!db.value('SELECT 1 FROM clients WHERE cellphone = ? AND id <> ?', cellphone, clientId)

export const isNameTaken = (db: Database, name?: string) =>
  !!db.value('SELECT 1 FROM clients WHERE clientName = ?', trimmed(name))

/** A client as she is sent: without the numbers that are hidden from the user. */
export type SentClient = ClientVO & { cellphone?: string; phone?: string }

/** A masked number never replaces the stored one. */
function numberToStore(
  user: User,
  field: 'cellphone' | 'phone',
  sent: SentClient,
  stored?: ClientRow,
) {
  // A field that was not sent keeps the stored number, while an empty text clears it.
  const number = trimmed(sent[field] ?? stored?.[field])
  // What a user cannot see she cannot change either, so her input is dropped without a refusal. A
  // number with a star is a mask coming back.
  if (stored && (hidesNumbers(user, stored) || number.includes('*'))) return stored[field]
  // A new client has no stored number to fall back on, so here a star is an error.
  return number.includes('*') ? refuse('电话号码格式不正确') : number
}

type Columns = RowOf<typeof CLIENT_COLUMNS>

function columnsOf(db: Database, user: User, sent: SentClient, stored?: ClientRow): Columns {
  // What was sent wins over what is stored, and the defaults below fill what neither has.
  const client = { ...stored, ...sent }
  const defaultItem = () => db.value<number>('SELECT max(id) FROM clientItems WHERE sysType != 0')
  // `toClient` sends an empty text for a missing birthday or debt limit. The type checks turn it
  // back into null, so that a record sent back untouched shows no change.
  return {
    ...textsOf(CLIENT_COLUMNS, client),
    cellphone: numberToStore(user, 'cellphone', sent, stored),
    phone: numberToStore(user, 'phone', sent, stored),
    birthday: typeof client.birthday === 'number' ? client.birthday : null,
    gender: client.gender ?? 0,
    clientItem: client.clientItem || (defaultItem() ?? null),
    userId: client.userId || null,
    storeId: typeof client.storeId === 'number' ? client.storeId : MAIN_STORE,
    status: Number((client.status ?? 1) === 1),
    discount: client.discount || 100,
    showOrder: client.showOrder ?? 100,
    clientDebtLimit: typeof client.clientDebtLimit === 'number' ? client.clientDebtLimit : null,
    ...creditPeriodColumns(client),
    provinceId: Number(client.provinceId) || null,
    cityId: Number(client.cityId) || null,
    countyId: Number(client.countyId) || null,
  }
}

function checkRights(user: User, columns: Columns, stored?: ClientRow): void {
  // A new client is compared with the plain defaults: with discount 100, no debt limit and no
  // credit period of her own, `clientAdd` is enough.
  const before: Partial<Columns> = stored ?? {
    discount: 100,
    clientDebtLimit: null,
    ...creditPeriodColumns({}),
  }
  // The comparison is strict, so `columnsOf` has to give the types that the table holds. A null
  // against an undefined, or a text against a number, would count as a change.
  const changed = (Object.keys(columns) as (keyof Columns)[]).filter(
    (name) => columns[name] !== before[name],
  )
  // Points and opening debt travel with the whole record, and have rights of their own.
  if (changed.length > 0) requireRight(user, stored ? 'clientEdit' : 'clientAdd')
  if (stored && changed.includes('clientItem')) requireRight(user, 'editClientItemType')
  // Making the client her own would show the user the numbers that are hidden from her.
  if (stored && stored.userId !== user.id && columns.userId === user.id) {
    requireRight(user, 'clientPhoneView')
  }
  if (changed.includes('discount') && clientAuthInfoOf(user).noEditDefaultDiscount) {
    refuse('权限不足，请联系贵公司负责人授权')
  }
  // The prefix takes in all columns that come from `creditPeriodColumns`.
  if (changed.some((name) => name === 'clientDebtLimit' || name.startsWith('credit'))) {
    requireRight(user, 'editClientDebtLimit')
  }
}

function checkValues(db: Database, columns: Columns, stored?: ClientRow): void {
  const { clientName, cellphone, discount, clientDebtLimit, clientItem } = columns
  if (!clientName) refuse('请填写客户名称')
  if (clientName.length > MAX_NAME_LENGTH) refuse(`客户名称不能超过${MAX_NAME_LENGTH}个字符`)
  // Only a changed name is looked up, since her own stored name would always be found.
  if (clientName !== stored?.clientName && isNameTaken(db, clientName)) refuse('客户名称已存在')
  if (isNumberTaken(db, cellphone, stored?.id)) refuse('该手机号已被其他客户使用')
  if (!(discount > 0 && discount <= 100)) refuse('默认折扣应在0到100之间')
  if ((clientDebtLimit ?? 0) < 0) refuse('欠款额度不能小于0')
  // A null category finds no row and is refused too, as happens when none was sent and there is no
  // default.
  if (!db.value('SELECT 1 FROM clientItems WHERE id = ?', clientItem)) refuse('该客户分类已被删除')
}

/** Gives her id. What the record leaves out stays as it is stored. */
export function storeClient(db: Database, user: User, sent: SentClient): number {
  const stored = sent.id ? readClient(db, sent.id) : undefined
  const columns = columnsOf(db, user, sent, stored)
  checkRights(user, columns, stored)
  checkValues(db, columns, stored)
  if (stored) {
    // Must come before the update: `stored` still has the old credit rule, by which her booked
    // sales get their dates.
    keepSettlementDates(db, [stored])
    db.update('clients', stored.id, columns)
    return stored.id
  }
  const id = db.insert('clients', { ...columns, createTime: Date.now() })
  // Only a new client gets her tags from the record. For a stored one the sent tags are not looked
  // at.
  setClientTags(db, id, sent.clientTagRelationVOList ?? [])
  return id
}

export function storeScore({ db, input, user }: Call, clientId: number): void {
  const score = input.number('score')
  // The score travels with the whole record, so an unchanged one must pass without the right to
  // change points.
  if (score === undefined || score === readClient(db, clientId).score) return
  requireRight(user, 'customerPoint')
  if (!Number.isSafeInteger(score) || score < 0) refuse('请输入非负整数!')
  setClientScore(db, clientId, score)
}

export function storeOpeningDebt(call: Call, clientId: number): void {
  const sent = sentOpeningDebt(call, 'clientFinanceManReceipt')
  if (!sent) return
  const { amount, ...debt } = sent
  // Zero is nothing to book for a client without an opening debt, but it does go through to change
  // an existing one.
  if (amount === 0 && !findOpeningDebt(call.db, clientId)) return
  setOpeningDebt(call.db, { ...debt, clientId, needAmount: amount }, call.user)
}
