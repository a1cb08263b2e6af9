/*
 * Decides before a save whether the client may take on what the order would charge her. Her
 * standing is read afresh, then up to three questions follow in order: whether her balance still
 * covers what it is to pay, whether her debt stays within its limit, and whether she has overdue
 * orders. The first one answered with no ends the check, so later ones are not asked. What the
 * order had already booked for her is taken off, so that changing a booked order does not count it
 * twice.
 */
import { add } from '@/foundation/core/numbers/exact'
import { isOn } from '@/foundation/core/numbers/flags'
import { lbMoney } from '@/foundation/core/numbers/money'
import { showConfirm, withSpinner } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { passesWithout } from '@/domain/documents/editor/checks'
import type { Check, EditedDocument } from '@/domain/documents/editor/types'
import type { Payments } from '@/domain/documents/editor/usePayments'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import { isZeroPaid } from '@/domain/documents/settings'
import { bookedBefore, notInHand } from '@/domain/documents/rules/paying'
import { passesDebtLimit } from '@/domain/documents/rules/saveChecks'
import { confirmNewBalance } from '@/domain/ledger/newBalance'
import { companyDebtLimit } from '@/features/clients/debtLimit'
import { CLIENT } from '@/features/clients/partyKind'
import { getClientStanding } from './clientFacts'
import type { ClientOpening } from './types'
import type { OrderClient } from './useOrderClient'

type SoldToClient = EditedDocument<ClientOpening> & {
  paying: Payments
  client: Pick<OrderClient, 'takeStanding'>
}

const REFUSES_OVERDUE_CLIENTS = 2

/**
 * With the refusing setting there is no choice to go on; any other value leaves it to the user.
 */
const checkCreditPeriod = (clientName: string) =>
  setting('overdueOpenOrderType') === REFUSES_OVERDUE_CLIENTS
    ? passesWithout(`客户“${clientName}”存在逾期欠款单据，禁止新开单！`)
    : showConfirm(`客户“${clientName}”存在逾期欠款单据，是否继续开单？`, {
        buttons: ['取消', '继续开单'],
      })

const checkClientDebtLimitConfirm = () =>
  showConfirm('出售本单将导致客户欠款超信用额，请确认继续开单。')

/** Asks where her money in hand does not suffice any more for what it is to pay. */
async function confirmInHand(
  { opening, paying, booked }: SoldToClient,
  balance: number,
  before: ReturnType<typeof bookedBefore>,
) {
  const { party, payments, hasCome } = paying
  // `shown` is the balance the order has held so far, or 0 if it opened without one; `balance` is
  // the one just read.
  const { banlance: shown = 0 } = party.value
  const isFromDraft = opening.saved && !hasCome && !isZeroPaid()
  // Being booked goes first: such an order counts as sold, whatever else holds. A new order is
  // neither sold nor a draft.
  const was = booked ? 'sold' : isFromDraft ? 'draft' : undefined
  const [unpaid, onAccount] = [paying.unpaid.value, paying.onAccount.value]
  const amount = notInHand({ shown, balance, unpaid, onAccount, before, was })
  if (amount === 0) return true
  // A shop's buyer may have paid from it as she ordered, and what she has in hand is less by that.
  const mayBePaid = payments.value.some((one) => one.mayBePrepaid && isFromBalance(one))
  const except = mayBePaid ? '（下单时已扣余额的除外）' : ''
  const effect = `余额不够抵本单的 ${lbMoney(amount)}，差额将记为欠款${except}。是否继续？`
  // If the balance is still the one shown, only the shortfall needs a question. If it has changed
  // meanwhile, the user is told of the new balance as well.
  return balance === shown
    ? showConfirm(effect, { buttons: ['返回核对', '继续出售'] })
    : confirmNewBalance(CLIENT, balance, { effect, action: '出售' })
}

/** The client's balance, her debt limit and her overdue orders, all read afresh. */
export const checkCredit =
  (order: SoldToClient): Check =>
  async ({ isDraft }) => {
    // A draft passes without any request or question.
    if (isDraft) return true
    const { paying, client, booked } = order
    const { id, name } = paying.party.value
    const standing = await withSpinner(getClientStanding(id))
    const { banlance, record } = standing
    const before = bookedBefore(booked, id)
    if (!(await confirmInHand(order, banlance, before))) {
      // When the user turns back, the order's client takes over the standing just read, so that
      // the order no longer holds the old balance.
      client.takeStanding(standing)
      return false
    }
    // Only what this save adds to her debt counts. With 500 on account now, and 200 open and 100
    // from her balance booked before, `added` is 500 - 200 - 100 = 200.
    const added = add(paying.onAccount.value, -before.open, -before.fromBalance)
    // A limit of 0 in her record stands; only a missing one falls back to the company's.
    const limit = record?.clientDebtLimit ?? companyDebtLimit()
    // `passesDebtLimit` is true when the debt goes beyond the limit, so the question comes only
    // then.
    const keepsLimit =
      !passesDebtLimit({ banlance, added, limit }) || (await checkClientDebtLimitConfirm())
    const isOverdue = setting('creditPeriodEnabled') && isOn(record?.clientOverdueStatus)
    // Overdue orders matter only to a new sale: one already booked can still be changed. This
    // question comes last, after the limit has been kept or waived.
    return keepsLimit && (!isOverdue || booked !== undefined || checkCreditPeriod(name || 'XXXX'))
  }
