/*
 * Reads what clients owe and corrects their opening debts. The list and the situation send the
 * same conditions, so one query describes both. A correction runs through `changingBalances`,
 * which marks balances and sales stale once the request settles.
 */
import type { OpeningDebt } from '@/client/types'
import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/core/http'
import { dateFormat } from '@/core/tools/dates'
import { changingBalances } from './staleMarks'
import type { ClientDebtRow, ClientSituation } from './types'

const PATH = '/admin/inner/finance/banlance'

/** How the time of an opening balance travels. */
export const OPENING_TIME = 'yyyy-MM-dd hh:mm:ss.S'

export interface DebtQuery {
  keyword: string
  balanceFrom?: number
  balanceTo?: number
  clientItem?: number
  showDebtClient: boolean
}

/**
 * The one keyword goes out as three fields. The other filters keep their names, so a field added
 * to `DebtQuery` is sent without a change here.
 */
const conditionsOf = ({ keyword, ...filters }: DebtQuery) => ({
  clientName: keyword,
  cellphone: keyword,
  clientNamePy: keyword,
  ...filters,
})

export async function getClientDebts(page: number, query: DebtQuery) {
  type Reply = { totalBalance: number; objListContainerVO: RowsPage<ClientDebtRow> }
  const { totalBalance, objListContainerVO } = unlessRefused(
    await diraServices.post<Reply>(`${PATH}/clientBanlanceListJSON.ac`, {
      page,
      ...conditionsOf(query),
    }),
  )
  return { ...objListContainerVO, totalBalance }
}

export async function getClientSituation(query: DebtQuery) {
  const path = `${PATH}/getClientSituation.ac`
  return accepted(await diraServices.post<Envelope<ClientSituation>>(path, conditionsOf(query)))
}

export async function updateClientDebt(clientId: number, debt: OpeningDebt, ticket: SaveTicket) {
  // The formatted time has to follow the spread, or the debt's own `initDebtTime` would replace
  // it.
  const form = { clientId, ...debt, initDebtTime: dateFormat(debt.initDebtTime, OPENING_TIME) }
  const path = `${PATH}/record/updateClientDebt.ac`
  // `accepted` looks at the reply only after the marks are set, so they are set whatever the reply
  // says.
  accepted(await changingBalances(diraServices.postEncode<Envelope>(path, form, { ticket })))
}
