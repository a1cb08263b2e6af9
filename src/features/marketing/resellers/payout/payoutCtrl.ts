/*
 * Holds what a commission payout needs and carries it out. The amount and the proposed remark
 * follow the ticked levels, while time and account are set on their own. A payment checks the
 * input, fixes it in one object and sends that within a save run. Paid levels are then withdrawn,
 * and the window closes once none is left.
 */
import { computed, ref, shallowRef } from 'vue'
import { getAccounts } from '@/domain/accounts/api'
import { accountsOfStore } from '@/domain/accounts/rules/accounts'
import { atTimeOfDay } from '@/domain/accounts/rules/entries'
import { ACCOUNT_ITEM_ID, type SettlementAccount } from '@/domain/accounts/types'
import { moneyAccounts } from '@/domain/documents/rules/payWays'
import { pickMoneyAccount } from '@/domain/ledger/pickers/moneyAccount'
import { diraServices, HttpActionConstant, momentOf } from '@/foundation/core/http'
import { MINUTE } from '@/foundation/core/time/clock'
import { toastShow, useSave, useWindow } from '@/foundation/platform'
import { transferAccount } from '../api'
import type { DistributionOrder } from '../types'
import { initOrderAmount, type Level, payoutRemark } from '../../rules/commissions'

/** The accounts as they are now. The first one pays unless another is chosen. */
export function usePayingAccount() {
  const account = shallowRef<Pick<SettlementAccount, 'id' | 'name'>>()
  // Must come before getAccounts below, which could otherwise be answered from the cached list.
  diraServices.httpCacheGet.remove(HttpActionConstant.ALLACCOUNTBYCOMSTORE)
  // A picker that yields nothing leaves the earlier account in place.
  const choose = async () =>
    (account.value = (await pickMoneyAccount(account.value?.id)) ?? account.value)
  return {
    account,
    choose,
    accounts: getAccounts().then((all) => moneyAccounts(accountsOfStore(all))),
  }
}

const minuteOf = (time: number) => Math.floor(time / MINUTE) * MINUTE

/** Pays the commission of one or both levels of an order, wherever the order is shown. */
export function usePayout(order: DistributionOrder, payable: readonly Level[], close: () => void) {
  const { saving, run } = useSave()
  // Keeps the window open while a payment is under way.
  useWindow().beforeDismiss(async () => !saving.value)
  const { account, choose, accounts } = usePayingAccount()
  // An account chosen before the list arrives is kept. An empty list leaves none, and pay then
  // asks for one.
  void accounts.then(([first]) => (account.value ??= first))

  /** Those that have been paid meanwhile are no longer offered. */
  const offered = ref([...payable])
  const ticked = ref([...payable])
  const amount = computed(() => initOrderAmount(order, ticked.value))
  const typedRemark = ref<string>()
  /** Names whom the payout reaches, until the user writes something else. */
  const remark = computed({
    // A remark emptied by the user is still a typed one and stays empty; only undefined brings the
    // proposal back.
    get: () => typedRemark.value ?? payoutRemark(order, ticked.value),
    set: (text) => (typedRemark.value = text),
  })
  const createTime = ref<number | null>(minuteOf(Date.now()))

  function toggle(level: Level) {
    ticked.value = ticked.value.includes(level)
      ? ticked.value.filter((other) => other !== level)
      : [...ticked.value, level]
  }

  function pay() {
    // A copy, because ticks may change during the save, and only the levels that were sent may be
    // withdrawn afterwards.
    const levels = [...ticked.value]
    if (levels.length === 0) return toastShow('请先选取分销！')
    if (!order.orderId) return toastShow('找不到单据，请重试')
    const { id: accountId } = account.value ?? {}
    if (!accountId) return toastShow('请选择结算账户')
    // With only oneLevel ticked, the spread adds oneLevelMemberId and nothing for the other level.
    const entered = {
      orderId: order.orderId,
      ...Object.fromEntries(levels.map((level) => [`${level}MemberId`, order[`${level}MemberId`]])),
      accountId,
      payType: ACCOUNT_ITEM_ID.commission,
      outAmount: amount.value,
      remark: remark.value,
    }
    return run(async (ticket) => {
      // The current minute comes from the ticket, and it stands in when createTime has been
      // cleared.
      const now = minuteOf(momentOf(ticket))
      const bookedAt = new Date(atTimeOfDay(createTime.value ?? now, now))
      await transferAccount({ ...entered, createTime: bookedAt }, ticket)
      toastShow('确认转账成功！')
      // Reached only once the transfer has succeeded, so after a refusal the levels and ticks are
      // still there for another try.
      offered.value = offered.value.filter((level) => !levels.includes(level))
      ticked.value = []
      typedRemark.value = undefined
      if (offered.value.length === 0) close()
    })
  }

  return { offered, ticked, toggle, amount, remark, createTime, account, choose, saving, pay }
}
