/*
 * Runs the screen for top-up rules, where a client who pays in a set amount gets a gift on top.
 * Stored rules become editable rows with keys of their own, and the one receiving account is held
 * beside them. A save checks the rows, merges them with the list as stored by then, writes the
 * account into every rule and loads the result again.
 */
import { ref, shallowRef, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { umengOnEventWithLabel } from '@/foundation/core/log'
import {
  go,
  keepBothInParts,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import { chooseOne, useUnsavedGuard } from '@/foundation/widgets'
import {
  getChargeRules,
  getReceivingAccounts,
  isWechatPayOn,
  type ReceivingAccount,
  saveChargeRules,
} from '../chargeApi'
import type { ChargeRule } from '../chargeTypes'

/** A rule as it is typed, with whatever else is stored of it. */
interface EditedRule {
  /**
   * Identifies the row on screen only. New rules have no id yet, and amounts change while they are
   * typed, so neither could serve.
   */
  key: number
  amount: number | null
  complimentaryAmount: number | null
  stored?: ChargeRule
}

let lastKey = 0
const edited = (stored?: ChargeRule): EditedRule => ({
  key: ++lastKey,
  stored,
  amount: stored?.rechargeAmount ?? null,
  complimentaryAmount: stored?.giftAmount ?? null,
})

/** All rules name the same account. */
const partsOf = (rules: ChargeRule[]) => ({ rules, account: { accountId: rules[0]?.accountId } })

/**
 * Ids are left out on purpose, since a save may change them while the rule stays the same.
 */
const isSame = (one: ChargeRule, other: ChargeRule) =>
  one.rechargeAmount === other.rechargeAmount && one.giftAmount === other.giftAmount

async function openBalanceNotice() {
  umengOnEventWithLabel('recharge_notice_hit', '首页-更多功能-营销-充值-点击通知')
  if (await whileHere(getWechatPlatformAuthorizedInfo()))
    return go('eventmenu.noticeSetting', { type: 'balance' })
  const label = '首页-更多功能-营销-充值-授权公众号弹窗'
  umengOnEventWithLabel('recharge_notice_authorization_tencent', label)
  return openAuthorizationPrompt()
}

export function useTopUpRules() {
  // One blank row stands ready, and stays when nothing is stored.
  const rules = ref<EditedRule[]>([edited()])
  const account = shallowRef<ReceivingAccount>()
  let opened = partsOf([])
  const { saving, run } = useSave()
  // Only the account and the typed amounts count as edits. Row keys are left out because every
  // load deals new ones.
  const { markSaved } = useUnsavedGuard(() => [
    account.value?.id,
    rules.value.map(({ amount, complimentaryAmount }) => [amount, complimentaryAmount]),
  ])

  const load = useLoad(async () => {
    // Failing to read the accounts does not keep the rules from showing; failing to read the rules
    // fails the load.
    const accounts = await unlessFailed(getReceivingAccounts())
    return { accounts, stored: await getChargeRules() }
  })
  watch(load.data, (data) => {
    if (!data || data.stored.length === 0) return
    opened = partsOf(data.stored)
    rules.value = data.stored.map(edited)
    // The account stays undefined when the list could not be read or no longer holds it, and save
    // then asks for a choice.
    account.value = data.accounts?.find(({ id }) => id === data.stored[0]?.accountId)
    markSaved()
  })

  const wechatPay = useLoad(isWechatPayOn)
  useScreen().onReturn(wechatPay.reload)

  async function openSettlementAccounts() {
    // If the accounts were not read with the rules, the chooser gets the function instead and can
    // ask for them itself. Closing it without a choice keeps the present account.
    const chosen = await chooseOne({
      title: '选择收款账户',
      emptyText: '没有可用的结算账户',
      items: load.data.value?.accounts ?? getReceivingAccounts,
      key: ({ id }) => id,
      text: ({ name }) => name,
      selected: account.value?.id,
    })
    account.value = chosen ?? account.value
  }

  async function clearRechargeItem(rule: EditedRule) {
    // The last row cannot be removed, which toStore relies on when it meets an empty list.
    if (rules.value.length > 1 && (await showConfirm('是否删除？'))) {
      rules.value = rules.value.filter(({ key }) => key !== rule.key)
    }
  }

  /** They are stored as one list, which a colleague may have changed since it was opened. */
  async function toStore(own: ChargeRule[], accountId: number) {
    const stored = await whileHere(getChargeRules())
    // One rule always stays, so an empty list tells of no colleague.
    const now = partsOf(stored.length > 0 ? stored : opened.rules)
    // Each save may give them new ids.
    const known = [...opened.rules, ...own]
    // A stored rule whose amounts are already known is replaced by the known one. If {id: 3, 100,
    // 10} was opened and now reads {id: 7, 100, 10}, the object with id 3 is used, so the new id
    // does not look like a colleague's change.
    const rules = now.rules.map((rule) => known.find((one) => isSame(one, rule)) ?? rule)
    const { lay, layRows, ask } = keepBothInParts()
    const account = lay(now.account, opened.account, { accountId })
    // Rows are matched by the amount paid in, so changing 100 to 200 counts as one rule gone and
    // another added.
    const whole = layRows(rules, opened.rules, own, (rule) => String(rule.rechargeAmount))
    // Both the account and the rows are laid before this, so one round of asking covers them.
    await ask()
    return whole.map((rule) => ({ ...rule, ...account }))
  }

  async function save() {
    const accountId = account.value?.id
    if (!accountId) return toastShow('请选择收款账户')
    // A cleared gift that was stored as 20 is sent as 0, and so is a blank gift in a new row. A
    // blank amount also becomes 0, which the check below refuses.
    const own = rules.value.map(({ stored, amount, complimentaryAmount }) => ({
      ...stored,
      rechargeAmount: amount ?? 0,
      // A gift that did not arrive stays what it is, unless one is typed.
      giftAmount:
        complimentaryAmount ?? (stored && stored.giftAmount === undefined ? undefined : 0),
    }))
    if (own.some(({ rechargeAmount }) => rechargeAmount <= 0)) {
      return toastShow('请填写正确的充值信息')
    }
    await run(async (ticket) => {
      const whole = await toStore(own, accountId)
      toastShow(await withSpinner(saveChargeRules(whole, ticket)), { duration: 'short' })
      // Marked before the reload, so that the saved rows are not held as unsaved should the
      // reading fail.
      markSaved()
      await withSpinner(load.reload())
    })
  }

  return {
    load,
    rules,
    account,
    saving,
    save,
    wechatPay,
    openSettlementAccounts,
    clearRechargeItem,
    addRechargeItem: () => void rules.value.push(edited()),
    mayEdit: getUserAccResource('marketingManagementEdit'),
    openBalanceNotice,
  }
}
