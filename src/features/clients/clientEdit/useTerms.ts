/*
 * Edits the client draft in place: each chooser opens a picker, does nothing when no choice comes
 * back, and otherwise writes the id and its display name together. The draft's category drives the
 * point rule, which is loaded again when it changes and decides whether the discount is locked.
 * The credit period is shown from the client's own rule or from the company's.
 */
import { computed, ref, watch } from 'vue'
import { showAlert, toastShow, useLoad, withSpinner } from '@/foundation/platform'
import { pickComStore } from '@/domain/company/pickers/stores'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { pickClientItem } from '@/domain/goods/pickers/clientItems'
import { pickCreditPeriod } from '../pickers/creditPeriod'
import { pickSaler } from '@/domain/company/pickers/salers'
import { getPointRule } from '../pointRules/api'
import { CreditPeriodMode, creditPeriodSummary, hasRuleOfHerOwn } from '../rules/creditPeriod'
import { levelDiscount, ruleDiscount } from '../rules/pointDiscount'
import type { CategoryPointRule } from '../types'
import type { ClientDraft, LoadedClient } from './loadClientEditor'

/** Whom she belongs to, and on what terms she buys. */
export function useTerms(
  client: ClientDraft,
  {
    generalRule,
    noEditDefaultDiscount,
  }: Pick<LoadedClient, 'generalRule' | 'noEditDefaultDiscount'>,
) {
  const categoryRule = useLoad(async (): Promise<CategoryPointRule> =>
    client.clientItem ? getPointRule(client.clientItem) : {},
  )
  // The discount hangs on the category's rule, so a new category must fetch that rule again before
  // `fixedDiscount` fits it.
  watch(
    () => client.clientItem,
    () => withSpinner(categoryRule.reload()),
  )
  const fixedDiscount = computed(() => {
    // After a failed load no rule is claimed, and `lockedDiscount` falls back on the user's right
    // alone.
    if (categoryRule.failure.value) return undefined
    const { pointRule, clientItemPoints } = categoryRule.data.value ?? {}
    return ruleDiscount(pointRule, levelDiscount(clientItemPoints, client.score))
  })

  /** The discount as it is shown where it cannot be typed. */
  const lockedDiscount = computed(() => {
    const own = { name: '默认折扣', matchDiscount: client.discount }
    // A discount set by the rule comes before her own. Undefined means that the field can be typed
    // in: no rule fixes it and the user may edit it.
    return fixedDiscount.value ?? (noEditDefaultDiscount ? own : undefined)
  })

  const showDiscountAlert = () =>
    noEditDefaultDiscount
      ? toastShow('权限不足，请联系贵公司负责人授权!')
      : showAlert(`该客户分类所在的积分规则使用了${fixedDiscount.value?.name}，不可编辑`)

  async function chooseItem() {
    const choice = await pickClientItem({ selectedId: client.clientItem ?? undefined })
    // Only undefined ends it here. Null goes on to look up her present category, and if that is no
    // longer in the list, both fields are emptied.
    if (choice === undefined) return
    // She always has a category: a tap on her own keeps it, unless it has been deleted.
    const item = choice ?? (await getClientItems()).find(({ id }) => id === client.clientItem)
    Object.assign(client, { clientItem: item?.id, clientItemName: item?.name })
  }

  async function chooseSaler() {
    const saler = await pickSaler({ selectedId: client.userId, isSearchParam: true })
    if (saler) Object.assign(client, { userId: saler.val, salerName: saler.text })
  }

  async function chooseStore() {
    const store = await pickComStore({
      selectedId: client.storeId === '' ? undefined : client.storeId,
      ofCompany: true,
      onSelectedDeleted: () => Object.assign(client, { storeId: '', storeName: '' }),
    })
    if (store) Object.assign(client, { storeId: store.val, storeName: store.text })
  }

  const isPeriodChosen = ref(false)
  // A period picked on this screen counts as her own at once, even while the loaded record still
  // says that she has no dedicated rule.
  const hasOwnPeriod = computed(() => isPeriodChosen.value || hasRuleOfHerOwn(client))

  /** The row's text, and below it the rule in force where that is too long for a row. */
  const creditPeriod = computed(() => {
    const general = creditPeriodSummary(generalRule ?? {})
    // The company's rule holds for her, also where it could not be read.
    const isGeneral = general !== '' || generalRule === null
    if (!hasOwnPeriod.value) return isGeneral ? { text: '通用账期', hint: general } : {}
    const own = creditPeriodSummary(client)
    const isMonthly = client.creditPeriodMode === CreditPeriodMode.monthly
    return isMonthly ? { text: '月结', hint: own } : { text: own }
  })

  async function chooseCreditPeriod() {
    // The picker starts from the rule in force, hers or the company's, and from none where the
    // company's is missing.
    const rule = hasOwnPeriod.value ? client : (generalRule ?? undefined)
    const chosen = await pickCreditPeriod({ rule })
    if (!chosen) return
    Object.assign(client, chosen)
    isPeriodChosen.value = true
  }

  return {
    lockedDiscount,
    showDiscountAlert,
    chooseItem,
    chooseSaler,
    chooseStore,
    creditPeriod,
    chooseCreditPeriod,
  }
}
