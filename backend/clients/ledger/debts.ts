import type { ClientDebtRow, ClientSituation } from '@/domain/ledger/types'
import { add } from '../../books/amounts'
import { readClient } from '../../books/clients'
import { storeOpeningDebt } from '../save'
import { clientFilterOf, findClients } from '../search'
import { type Call, endpoint } from '../../frame/area'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'

/** Those who owe most come first. */
function findDebts({ db, input, user }: Call): ClientDebtRow[] {
  const least = input.number('balanceFrom') ?? -Infinity
  const most = input.number('balanceTo') ?? Infinity
  const showDebtType = input.flag('showDebtClient') ? 1 : undefined
  return findClients(db, user, { ...clientFilterOf(input), showDebtType })
    .filter(({ balance }) => least <= balance && balance <= most)
    .sort((a, b) => b.balance - a.balance)
    .map(({ id, clientName, clientItemName, status, balance }) => ({
      id,
      clientName,
      clientItemName,
      status,
      balance,
    }))
}

const RIGHT = 'clientFinanceManView'

export const debtEndpoints = [
  endpoint('/admin/inner/finance/banlance/clientBanlanceListJSON.ac', RIGHT, (call) => {
    const debts = findDebts(call)
    const page = paging(call.input.number('page'))
    return {
      totalBalance: add(...debts.map(({ balance }) => balance)),
      objListContainerVO: rowsPage(sliceOf(debts, page), debts.length, page),
    }
  }),

  endpoint('/admin/inner/finance/banlance/getClientSituation.ac', RIGHT, (call) => {
    const balances = findDebts(call).map(({ balance }) => balance)
    const owed = balances.filter((balance) => balance > 0)
    return ok<ClientSituation>({
      debtClientNumber: owed.length,
      debtBalance: add(...owed),
      prepaidBalance: add(...balances.map((balance) => Math.max(0, -balance))),
    })
  }),

  endpoint(
    '/admin/inner/finance/banlance/record/updateClientDebt.ac',
    'clientFinanceManReceipt',
    (call) => {
      if (!call.input.text('initDebtAmount')) refuse('请输入正确的期初欠款金额')
      storeOpeningDebt(call, readClient(call.db, call.input.requiredNumber('clientId')).id)
      return ok()
    },
  ),
]
