/*
 * Lists clients with their debts and changes the opening debt of one of them. `conditionsOf`
 * builds the filters for both requests behind a page, so that rows and overview speak of the same
 * clients. The change goes through `changingBalances`, with the caller's ticket.
 */
import { OPENING_TIME } from '@/domain/accounts/rules/entries'
import type { OpeningDebt } from '@/features/clients/types'
import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { dateFormat } from '@/foundation/core/time/dates'
import { changingBalances } from './staleMarks'
import type { ClientDebtRow, ClientSituation } from './types'

interface DebtQuery {
  keyword: string
  balanceFrom?: number
  balanceTo?: number
  clientItem?: number
  showDebtClient: boolean
}

/**
 * One keyword is sent as name, phone number and `clientNamePy` alike; the remaining filters go
 * along unchanged.
 */
const conditionsOf = ({ keyword, ...filters }: DebtQuery) => ({
  clientName: keyword,
  cellphone: keyword,
  clientNamePy: keyword,
  ...filters,
})

/** A page of clients, with the overview of all that were found. */
export async function getClientDebts(page: number, query: DebtQuery) {
  type Reply = { totalBalance: number; objListContainerVO: RowsPage<ClientDebtRow> }
  const conditions = conditionsOf(query)
  // Only the list takes a page number, as the overview covers all that were found. If either
  // request fails, the whole call fails.
  const [debts, situation] = await Promise.all([
    diraServices.post<Reply>('/admin/inner/finance/banlance/clientBanlanceListJSON.ac', {
      page,
      ...conditions,
    }),
    diraServices.post<Envelope<ClientSituation>>(
      '/admin/inner/finance/banlance/getClientSituation.ac',
      conditions,
    ),
  ])
  const { totalBalance, objListContainerVO } = unlessRefused(debts)
  // Later fields win: the overview could override a field of the page, and `totalBalance` from the
  // first reply overrides both.
  return { ...objListContainerVO, ...accepted(situation), totalBalance }
}

export async function updateClientDebt(clientId: number, debt: OpeningDebt, ticket: SaveTicket) {
  // The formatted time follows the spread, so it replaces the raw one in `debt`.
  const form = { clientId, ...debt, initDebtTime: dateFormat(debt.initDebtTime, OPENING_TIME) }
  const path = '/admin/inner/finance/banlance/record/updateClientDebt.ac'
  accepted(await changingBalances(diraServices.postEncode<Envelope>(path, form, { ticket })))
}
