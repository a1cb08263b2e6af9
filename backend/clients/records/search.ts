/*
 * Finds clients by filter and search words, and sends them as list pages or as options to choose
 * from. `findClients` does the selecting for every endpoint: the SQL applies the plain conditions
 * and the order, and the sign of the balance and the words are tested on the rows afterwards. The
 * words must wait because what they may match depends on the user, who must not find a client by
 * parts of a hidden number. Sorting and paging come last, and only the rows of the asked page are
 * turned into replies.
 */
import type { ClientListQuery, ClientOption } from '@/features/clients/types'
import { endpoint, type Call, type User } from '../../frame/area'
import type { Database } from '../../frame/database'
import type { Input } from '../../frame/input'
import { ok, optionListPage, paging, rowsPage, sliceOf } from '../../frame/replies'
import { holds, initialsOf, pinyinOrder } from '../../frame/words'
import { holdersOfCoupon } from '../../lines/coupons'
import {
  hidesNumbers,
  lastPurchaseSql,
  memberIdOf,
  numbersAsSeenBy,
  tagIdsOf,
  toListRow,
  type FoundClient,
} from './read'

type ClientFilter = Omit<ClientListQuery, 'page' | 'pageSize' | 'sidx' | 'sord'>

/**
 * `clientBooks.id` refers to the row of the outer query, so this fits only into SQL that reads
 * from `clientBooks`.
 */
const IS_MEMBER = 'EXISTS (SELECT 1 FROM shopMembers WHERE clientId = clientBooks.id)'

/** Whoever is a member of the micro-shop has come by it. */
const SQL = `
  SELECT *, (${lastPurchaseSql('clientBooks.id')}) AS lastBusinessTime
  FROM clientBooks
  WHERE (:clientItem IS NULL OR clientItem = :clientItem)
    AND (:userId IS NULL OR coalesce(userId, 0) = :userId)
    AND (:storeId IS NULL OR storeId = :storeId)
    AND (:status IS NULL OR (status = 1) = (:status = 1))
    AND (:viewShopState IS NULL OR viewShopState = (:viewShopState = 1))
    AND (:createTimeBegin IS NULL OR createTime >= :createTimeBegin)
    AND (:createTimeEnd IS NULL OR createTime <= :createTimeEnd)
    AND instr(addressDetail, :area)
    AND (:isShopMember IS NULL OR ${IS_MEMBER} = (:isShopMember = 1))
    AND (:registerSource IS NULL OR ${IS_MEMBER} = (:registerSource = 2))
    AND (:isComponentUser IS NULL
      OR EXISTS (SELECT 1 FROM fans WHERE clientId = clientBooks.id) = (:isComponentUser = 1))
    AND (:tagIds = '[]' OR id IN (
      SELECT clientId FROM clientTagRelations WHERE tagId IN (SELECT value FROM json_each(:tagIds))))
  ORDER BY showOrder, coalesce(lastBusinessTime, createTime) DESC, id DESC`

/** The sign of the balance that each `showDebtType` asks for. */
const BALANCE_SIGNS: Record<number, number> = { 1: 1, 2: -1, 3: 0 }

function matchesWords(user: User, client: FoundClient, filter: ClientFilter): boolean {
  const { clientName, cellphone, clientNamePy, serialCardNumber } = filter
  // Without any words every client passes.
  if (!clientName && !cellphone && !clientNamePy && !serialCardNumber) return true
  // A search by parts would give a hidden number away digit by digit.
  const seen = numbersAsSeenBy(user, client)
  // Somebody who types the whole number knows it already, so an exact match finds the client even
  // though it is hidden.
  const isHerNumber = hidesNumbers(user, client) && !!cellphone && cellphone === client.cellphone
  // One hit is enough, unlike the conditions in the SQL, which must all hold. The card number has
  // to match as a whole.
  return (
    isHerNumber ||
    [client.clientName, client.contacts].some((name) => holds(name, clientName)) ||
    [seen.cellphone, seen.phone].some((number) => holds(number, cellphone)) ||
    holds(initialsOf(client.clientName), clientNamePy) ||
    (!!serialCardNumber && client.serialCardNumber === serialCardNumber)
  )
}

/** All clients that the filter lets through, those who bought or came last first. */
export function findClients(db: Database, user: User, filter: ClientFilter): FoundClient[] {
  // A condition left undefined lets every client through. A `userId` of 0 asks for clients who
  // belong to no user, and any `status` other than 1 asks for the disabled ones.
  const { clientItem, userId, storeId, status, createTimeBegin, createTimeEnd } = filter
  // 1 asks for balances above zero, 2 for those below and 3 for exactly zero. Any other value
  // finds no sign, and the balance is not tested.
  const sign = BALANCE_SIGNS[filter.showDebtType ?? 0]
  // An empty `area` passes because `instr` finds an empty text at position 1. An empty tag list is
  // written as `[]`, the very text that the SQL compares with, and otherwise one of the tags is
  // enough.
  return db
    .all<FoundClient>(SQL, {
      clientItem,
      userId,
      storeId,
      status,
      createTimeBegin,
      createTimeEnd,
      viewShopState: filter.viewShopState,
      isShopMember: filter.isShopMember,
      registerSource: filter.registerSource,
      isComponentUser: filter.isComponentUser,
      area: filter.area ?? '',
      tagIds: JSON.stringify(filter.clientTagIds ?? []),
    })
    .filter((client) => sign === undefined || Math.sign(client.balance) === sign)
    .filter((client) => matchesWords(user, client, filter))
}

export const clientFilterOf = (input: Input): ClientFilter => ({
  clientName: input.text('clientName'),
  cellphone: input.text('cellphone'),
  clientNamePy: input.text('clientNamePy'),
  serialCardNumber: input.text('serialCardNumber'),
  area: input.text('area'),
  clientTagIds: input.list('clientTagIds').map(Number),
  clientItem: input.number('clientItem'),
  userId: input.number('userId'),
  storeId: input.number('storeId'),
  status: input.number('status'),
  viewShopState: input.number('viewShopState'),
  isShopMember: input.number('isShopMember'),
  registerSource: input.number('registerSource'),
  isComponentUser: input.number('isComponentUser'),
  showDebtType: input.number('showDebtType'),
  createTimeBegin: input.number('createTimeBegin'),
  createTimeEnd: input.number('createTimeEnd'),
})

/**
 * The columns that are compared as numbers. Names are sorted by pinyin instead.
 */
const FIGURES = ['balance', 'lastBusinessTime', 'createTime', 'score'] as const

/**
 * Works on the given array itself, which is fine for a fresh result of `findClients`. Equal values
 * keep the order they had there.
 */
function sorted(clients: FoundClient[], column: string, order: string): FoundClient[] {
  const direction = order === 'desc' ? -1 : 1
  const figure = FIGURES.find((name) => name === column)
  // A missing figure counts as 0, so clients who never bought come first when `lastBusinessTime`
  // is ascending.
  if (figure) return clients.sort((a, b) => direction * ((a[figure] ?? 0) - (b[figure] ?? 0)))
  // An unknown or empty column leaves the order of the SQL, turned round for `desc`.
  if (column !== 'clientName') return order === 'desc' ? clients.reverse() : clients
  return clients.sort((a, b) => direction * pinyinOrder.compare(a.clientName, b.clientName))
}

const pagingOf = (input: Input) => paging(input.number('page'), input.number('pageSize'))

/**
 * The paging can be handed in, as one endpoint takes its page size from another field.
 */
function listPage({ db, input, user }: Call, asked = pagingOf(input)) {
  const found = findClients(db, user, clientFilterOf(input))
  // All found clients are sorted before the page is cut, or each page would only be sorted within
  // itself.
  const clients = sorted(found, input.text('sidx'), input.text('sord'))
  // Who sends a coupon sees which clients have it.
  const couponId = input.number('couponId')
  const holders = new Set(couponId ? holdersOfCoupon(db, couponId) : [])
  // Tags and membership are queried for each row, so the cut comes first and the cost stays that
  // of one page. `isReceive` is there only when a coupon was asked about.
  const rows = sliceOf(clients, asked).map((client) => ({
    ...toListRow(db, user, client),
    ...(couponId && { isReceive: Number(holders.has(client.id)) }),
  }))
  // `records` counts all clients found, not those on this page.
  return { ...rowsPage(rows, clients.length, asked), records: clients.length }
}

function optionPage({ db, input, user }: Call) {
  // The one search box is tried as name, number, initials and card number alike, and a match in
  // any of them will do.
  const words = input.text('searchKey')
  const clients = findClients(db, user, {
    clientName: words,
    cellphone: words,
    clientNamePy: words,
    serialCardNumber: words,
    clientItem: input.number('clientItem'),
    status: input.flag('showDisable') ? 1 : undefined,
  })
  const asked = pagingOf(input)
  // The number in an option is masked like any other, even if the client was found by typing it in
  // full.
  const options = sliceOf(clients, asked).map((client): ClientOption => ({
    val: client.id,
    text: client.clientName,
    cellphone: numbersAsSeenBy(user, client).cellphone,
    clientTagIds: tagIdsOf(db, client.id),
    memberId: memberIdOf(db, client.id) ?? 0,
  }))
  return { ...optionListPage(options, clients.length, asked), currentPage: asked.page }
}

/** They need no right: whoever writes an order or filters a list chooses from them. */
export const searchEndpoints = [
  endpoint('/admin/inner/client/clientListJSON.ac', (call) => listPage(call)),
  endpoint('/admin/inner/client/clientListConfigPageSizeJSON.ac', (call) =>
    listPage(call, paging(call.input.number('page'), call.input.number('maxPageSize'))),
  ),
  endpoint('/admin/inner/client/getClientByClientItems.ac', ({ db, input, user }) => {
    // Ids arrive as texts, while `clientItem` is a number, and `includes` does not convert.
    const asked = input.list('clientItemIds').map(Number)
    // Active clients only. Those without a category never match, and an empty list of categories
    // finds nobody.
    const clients = findClients(db, user, { status: 1 }).filter(
      ({ clientItem }) => clientItem !== null && asked.includes(clientItem),
    )
    // Sent whole, without paging.
    return ok({ clients: clients.map((client) => toListRow(db, user, client)) })
  }),
  endpoint('/admin/inner/client/clientListJSONExcludeTotalBalance.ac', (call) => ({
    objListContainerVO: listPage(call),
  })),
  endpoint('/admin/inner/client/clientSelectJSON.ac', optionPage),
]
