/*
 * Turns stored client rows into the replies that a given user may have. `toClient` builds the full
 * record and `toListRow` the shorter one for lists. Both take the phone numbers from
 * `numbersAsSeenBy`, which masks them unless the client is the user's own or the user has the
 * right to see them. The small queries for tags, last purchase and membership are shared with the
 * search.
 */
import type { ClientReply, ClientRowReply, TagRelation } from '@/features/clients/types'
import { clientPointDiscount, type ClientRow } from '../../books/clients'
import { findOpeningDebt } from '../../books/money'
import type { User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { FOLLOWS_GENERAL_RULE, isOverdue } from './creditPeriods'

/** Without the right, a user sees the numbers of her own clients only. */
export const hidesNumbers = (user: User, client: Pick<ClientRow, 'userId'>) =>
  client.userId !== user.id && !user.can('clientPhoneView')

function mask(number: string): string {
  // Eleven digits or more keep the last four: 12345678901 becomes 123****8901. A shorter one shows
  // its first three only, as 1234567 becomes 123****. An empty number stays empty, so it can be
  // told that there is none.
  const shown = number.length >= 11 ? 4 : 0
  return number && `${number.slice(0, 3)}****${number.slice(number.length - shown)}`
}

/** Her numbers as the user may see them. Every reply that holds them goes through here. */
export function numbersAsSeenBy(
  user: User,
  client: Pick<ClientRow, 'userId' | 'cellphone' | 'phone'>,
) {
  const { cellphone, phone } = client
  if (!hidesNumbers(user, client)) return { cellphone, phone, phoneDesensitizeFlag: false }
  return { cellphone: mask(cellphone), phone: mask(phone), phoneDesensitizeFlag: true }
}

/**
 * In the order of the relation's rows, not by name or tag id.
 */
export const tagsOf = (db: Database, clientId: number) =>
  db.all<TagRelation>(
    `SELECT tagId, name FROM clientTagRelations JOIN clientTags ON clientTags.id = tagId
     WHERE clientId = ? ORDER BY clientTagRelations.rowid`,
    clientId,
  )

/**
 * The argument is put into the SQL as it stands, so it must be a column such as `clientBooks.id`,
 * never something a user typed. The result is null for a client without sales.
 */
export const lastPurchaseSql = (clientId: string) =>
  `SELECT max(businessTime) FROM documents WHERE clientId = ${clientId} AND +kind = 'sale' AND state = 2`

export const tagIdsOf = (db: Database, clientId: number) =>
  tagsOf(db, clientId).map(({ tagId }) => tagId)

/** The micro-shop member who buys as this client. */
export const memberIdOf = (db: Database, clientId: number) =>
  db.value<number>('SELECT id FROM shopMembers WHERE clientId = ?', clientId)

export function toClient(db: Database, user: User, row: ClientRow): ClientReply {
  // The fields named here are taken out of `record`, so they are not sent with it.
  const { pointRuleId, baseScore, serialCardNumber, viewShopState, createTime, ...record } = row
  const openingDebt = findOpeningDebt(db, row.id)
  // `record` still holds the plain numbers. The masked ones must come after it to replace them.
  return {
    ...record,
    ...numbersAsSeenBy(user, row),
    clientDebtLimit: row.clientDebtLimit ?? '',
    birthday: row.birthday ?? '',
    provinceId: row.provinceId ?? '',
    cityId: row.cityId ?? '',
    countyId: row.countyId ?? '',
    clientPointDiscount: clientPointDiscount(db, row),
    clientOverdueStatus: Number(isOverdue(db, row)),
    initDebtAmount: openingDebt?.needAmount,
    initDebtTime: openingDebt?.businessTime,
    initDebtRemark: openingDebt?.remark,
    creditPeriodInfo: {
      dedicatedRuleExists: row.creditPeriodMode !== FOLLOWS_GENERAL_RULE,
      dedicatedRuleMode: row.creditPeriodMode,
    },
    memberId: memberIdOf(db, row.id) ?? 0,
  }
}

/**
 * A row as the search reads it, with the time of the last sale added to the client's own columns.
 */
export interface FoundClient extends ClientRow {
  lastBusinessTime: number | null
}

export function toListRow(db: Database, user: User, row: FoundClient): ClientRowReply {
  // Fields are picked one by one here, so a new column reaches the lists only when it is named.
  const { id, clientName, clientItem, status, balance, serialCardNumber, headImg, viewShopState } =
    row
  return {
    id,
    clientName,
    clientItem,
    status,
    balance,
    serialCardNumber,
    headImg,
    viewShopState,
    ...numbersAsSeenBy(user, row),
    clientId: id,
    lastBusinessTime: row.lastBusinessTime ? String(row.lastBusinessTime) : null,
    clientTagIds: tagIdsOf(db, id),
    memberId: memberIdOf(db, id) ?? 0,
  }
}

/** In this shop, whoever may not set a client's debt limit may not set her discount either. */
export const clientAuthInfoOf = (user: User) => ({
  noEditDefaultDiscount: !user.can('editClientDebtLimit'),
})
