/*
 * Lists the clients' debts, sums them up, and stores a client's opening debt. Both reading
 * endpoints go through `findDebts`, so the same filters give the same set of clients in the list
 * and in the summary. The writing endpoint resolves the client first and leaves the storing to
 * `storeOpeningDebt`.
 */
import type { ClientDebtRow, ClientSituation } from '@/features/clients/ledger/types'
import { readClient } from '../../books/clients'
import { debtsWithinBounds, sumsOfDebts } from '../../ledger/debts'
import { numbersAsSeenBy } from '../records/read'
import { storeOpeningDebt } from '../records/save'
import { clientFilterOf, findClients } from '../records/search'
import { type Call, endpoint } from '../../frame/area'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'

/**
 * The client search filters first, then the bounds from the input narrow the result. Without the
 * flag `showDebtType` is undefined, which also overrides one that `clientFilterOf` may have set.
 */
function findDebts({ db, input, user }: Call) {
  const showDebtType = input.flag('showDebtClient') ? 1 : undefined
  return debtsWithinBounds(input, findClients(db, user, { ...clientFilterOf(input), showDebtType }))
}

const RIGHT = 'clientFinanceManView'

export const debtEndpoints = [
  endpoint('/admin/inner/finance/banlance/clientBanlanceListJSON.ac', RIGHT, (call) => {
    const debts = findDebts(call)
    const page = paging(call.input.number('page'))
    // Only the page's rows are mapped, and the phone number passes through `numbersAsSeenBy`
    // because what is shown depends on the user.
    const rows = sliceOf(debts, page).map((client): ClientDebtRow => {
      const { id, clientName, status, balance } = client
      return {
        id,
        clientName,
        status,
        balance,
        cellphone: numbersAsSeenBy(call.user, client).cellphone,
      }
    })
    // The total and the row count cover all the debts found, not just this page.
    return {
      totalBalance: sumsOfDebts(debts).total,
      objListContainerVO: rowsPage(rows, debts.length, page),
    }
  }),

  endpoint('/admin/inner/finance/banlance/getClientSituation.ac', RIGHT, (call) => {
    const { debtors, owed, prepaid } = sumsOfDebts(findDebts(call))
    return ok<ClientSituation>({
      receivableClientNumber: debtors,
      receivableBalance: owed,
      payableBalance: prepaid,
    })
  }),

  endpoint(
    '/admin/inner/finance/banlance/record/updateClientDebt.ac',
    'clientFinanceManReceipt',
    (call) => {
      // Tested as text, so that an amount of "0" passes and only a missing or empty one is refused
      // here.
      if (!call.input.text('initDebtAmount')) refuse('请输入正确的期初欠款金额')
      storeOpeningDebt(call, readClient(call.db, call.input.requiredNumber('clientId')).id)
      return ok()
    },
  ),
]
