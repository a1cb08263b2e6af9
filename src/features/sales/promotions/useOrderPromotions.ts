import { computed, onScopeDispose, type Ref, ref, shallowRef, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { add, leftOrZero } from '@/foundation/core/numbers/exact'
import { toastShow, withSpinner } from '@/foundation/platform'
import { isTaken } from '@/domain/lines/refusals'
import { isRefusal, type OrderLine, type Refusal } from '@/domain/lines/rules/types'
import { openKeyBoard } from '@/foundation/widgets'
import { clientAllowUseCoupon, getGoodsApplyCoupon } from '../pricingApi'
import {
  calcScore,
  capPointCash,
  couponGoodsList,
  editCouponAsCash,
  followCoupons,
  followPointFunds,
  maxCouponAsCash,
  pointsChangedBy,
  pointsFor,
  type Promotions,
  promotionsOfOrder,
  takeSearchedCoupon,
  toggleCoupon,
  togglePointCash,
} from '../rules/promotions'
import { setting } from '@/domain/company/settings'
import { couponSending } from '@/features/clients/couponSending'
import type { ApplicableCoupon } from '../types'
import type { EditedDocument } from '@/domain/documents/editor/types'
import { isSold } from '../rules/exchange'
import { isFromShop } from '../rules/savedOrders'
import { takesPoints } from '../rules/pricing'
import type { ClientOpening } from '../orderClient/types'
import type { OrderClient } from '../orderClient/useOrderClient'

const LOOK_UP_DELAY_MS = 300

/** In a return points pay for the exchange goods, which count against its total. */
const isPaidWithPoints = (line: OrderLine) => isSold(line) && takesPoints(line)

/** The client's coupon and her points as cash. The totals never wait for them. */
export function useOrderPromotions(
  { opening, store, saved }: EditedDocument<ClientOpening & { promotions: Promotions }>,
  client: OrderClient,
  {
    takesCoupons = true,
    /** Points in use pay more as the order grows. Otherwise they pay what was agreed with the client. */
    pointsGrow = true,
  } = {},
) {
  const onlyOneActivity = setting('notUsePointsWithCoupons')
  const sold = opening.booked?.order
  /** What the user has chosen, or has agreed with the client, whatever of it can be used just now. */
  const chosen = shallowRef<Promotions>(opening.promotions)
  /** As they were last measured against the lines. Missing until then. */
  const coupons = shallowRef<ApplicableCoupon[]>()
  const hasLookUpFailed = ref(false)
  const clientId = computed(() => client.saleClient.value.val)

  const pointAmount = computed(() => Math.abs(store.subtotal(isPaidWithPoints).totalAmount))
  // The buyer of a shop order has used her coupon there.
  const offersCoupons = computed(
    () => takesCoupons && !isFromShop(opening.saved) && client.facts.value.mayUseCoupons,
  )

  const ownSale = computed(() => (sold?.clientId === clientId.value ? sold : undefined))
  const isAsSold = computed(() => ownSale.value?.totalAmount === store.sums.totalAmount)
  const funds = computed(() => {
    const { score = 0, pointRules } = client.facts.value
    const rule = pointRules.clientPointAsCashConfigs
    return {
      pointAmount: pointAmount.value,
      clientScore: score - (ownSale.value ? pointsChangedBy(ownSale.value, rule) : 0),
      rule,
      sold: isAsSold.value ? ownSale.value : undefined,
    }
  })
  const promotions: Readonly<Ref<Promotions>> = computed(() =>
    capPointCash(followCoupons(chosen.value, coupons.value), funds.value),
  )
  const mostPointCash = computed(() => maxCouponAsCash(funds.value, promotions.value.coupon))
  const pointsInUse = computed(() => pointsFor(promotions.value.pointCash, mostPointCash.value))

  /** Points of a saved order pay less than they did, which the user has not asked for. */
  function tellOfLowerPoints() {
    const { pointCash = 0 } = promotions.value
    if (pointCash >= (chosen.value.pointCash ?? 0)) return
    toastShow(`积分抵现已按现行规则调整为${lbCurrency(pointCash)}`)
  }
  tellOfLowerPoints()

  const earnedPoints = computed(() => {
    const { coupon, pointCash } = promotions.value
    const paid = leftOrZero(pointAmount.value, add(coupon?.benifitAmount, pointCash))
    return calcScore(paid, client.facts.value.pointRules.consumePointRate)
  })

  const applyCouponList = computed(() => {
    const isChosen = ({ couponId }: ApplicableCoupon) =>
      couponId === promotions.value.coupon?.couponId
    const offered = coupons.value ?? []
    return [...offered.filter(isChosen), ...offered.filter((coupon) => !isChosen(coupon))]
  })

  const query = () => ({
    clientId: clientId.value,
    goodsList: couponGoodsList(store.lines, store.policy),
    orderSn: saved.value?.ordersSn,
    isEdit: sold !== undefined,
  })

  const asked = () => `${clientId.value} ${store.revision}`
  let answered: string | undefined

  function takeCoupons(offered: ApplicableCoupon[]) {
    const before = promotions.value.coupon
    coupons.value = offered
    const { coupon } = promotions.value
    if (!before !== !coupon) toastShow(coupon ? '已重新使用优惠券' : '优惠券暂不适用，未使用')
  }

  async function lookUpCoupons(): Promise<void> {
    const question = asked()
    if (question === answered) return
    const offered = offersCoupons.value
      ? await getGoodsApplyCoupon(query(), { ignoreError: true })
      : []
    if (question !== asked()) return
    answered = question
    takeCoupons(offered)
  }

  async function lookUpQuietly() {
    hasLookUpFailed.value = false
    await lookUpCoupons().catch(() => (hasLookUpFailed.value = true))
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))
  function lookUpSoon() {
    clearTimeout(timer)
    timer = setTimeout(lookUpQuietly, LOOK_UP_DELAY_MS)
  }

  watch(asked, lookUpSoon, { immediate: true })
  // What was agreed when it was sold comes back with its client.
  watch(clientId, () => {
    chosen.value = ownSale.value ? promotionsOfOrder(ownSale.value) : {}
    coupons.value = undefined
  })
  if (sold) {
    const paidByPoints = () => promotions.value.pointCash
    watch(paidByPoints, () => ownSale.value && tellOfLowerPoints())
  } else if (pointsGrow) {
    watch([pointAmount, () => promotions.value.coupon?.benifitAmount], () => {
      const { pointCash } = followPointFunds(promotions.value, funds.value)
      chosen.value = { ...chosen.value, pointCash }
    })
  }

  function take(outcome: Promotions | Refusal): boolean {
    if (isRefusal(outcome)) return isTaken(outcome)
    chosen.value = outcome
    return true
  }

  function togglePoints(amount = mostPointCash.value.amount) {
    if (!take(togglePointCash(promotions.value, amount, onlyOneActivity))) return
    toastShow(promotions.value.pointCash ? '使用积分抵现成功' : '已取消积分抵现', {
      duration: 'short',
    })
  }

  async function editPoints() {
    // What was paid under a rule that is gone can stay or go, as nobody knows what a part of it costs.
    if (!funds.value.rule) return togglePoints()
    const most = mostPointCash.value
    const typed = await openKeyBoard({
      title: '积分抵现金额',
      value: promotions.value.pointCash ?? most.amount,
      emptied: most.amount,
      places: 0,
      hint: `最多可用${most.point}积分，抵${lbCurrency(most.amount)}`,
    })
    if (typed === undefined) return
    const { amount } = editCouponAsCash(typed, mostPointCash.value)
    if (amount > 0 && promotions.value.pointCash) take({ ...promotions.value, pointCash: amount })
    else if (amount > 0 || promotions.value.pointCash) togglePoints(amount)
  }

  async function searchCoupon(couponCode: string): Promise<boolean> {
    if (clientId.value <= 0) return isTaken({ message: '请选择客户', isToast: true })
    if (AppContext.isRetailAttributeType)
      return isTaken({ message: '零售暂不使用优惠券', isToast: true })
    const [found] = await withSpinner(getGoodsApplyCoupon({ ...query(), couponCode }))
    if (!take(takeSearchedCoupon(promotions.value, found, onlyOneActivity))) return false
    if (found) coupons.value = uniqueArray([found, ...(coupons.value ?? [])], 'couponId')
    toastShow('已选中优惠券')
    return true
  }

  /** What she is given now can be used on this very order. */
  async function giveCoupons(): Promise<void> {
    const { val: id, text: clientName, cellphone } = client.saleClient.value
    if (id <= 0) return toastShow('请选择待发券客户')
    const way = { announces: true, isBrief: true }
    const wereGiven = await (await couponSending())?.giveCoupons({ id, clientName, cellphone }, way)
    if (!wereGiven || id !== clientId.value) return
    const mayUseCoupons = await clientAllowUseCoupon(id, saved.value?.ordersSn)
    client.facts.value = { ...client.facts.value, mayUseCoupons }
    answered = undefined
    await lookUpQuietly()
  }

  return {
    /** What of the chosen ones is in force. */
    promotions,
    chosen,
    offersCoupons,
    giveCoupons,
    applyCouponList,
    hasLookUpFailed,
    usableCoupons: computed(() => applyCouponList.value.filter(({ isCanUse }) => isCanUse).length),
    offersPoints: computed(() => Boolean(funds.value.rule ?? mostPointCash.value.amount)),
    mostPointCash,
    pointsInUse,
    earnedPoints,
    lookUpQuietly,
    /** A chosen coupon must have been measured against the present lines before a save. */
    async recalculated() {
      if (chosen.value.coupon) await withSpinner(lookUpCoupons())
    },
    /**
     * A save was refused: her coupon or her points may have been used in another order meanwhile, or a
     * discount or another points rule may hold.
     */
    async readAgain() {
      const { coupon, pointCash } = chosen.value
      if (!coupon && !pointCash) return
      await client.refreshFacts()
      answered = undefined
      await lookUpCoupons()
    },
    /** What she taps may still be measured against earlier lines. */
    async chooseCoupon({ couponId }: ApplicableCoupon) {
      await withSpinner(lookUpCoupons())
      const coupon = coupons.value?.find((each) => each.couponId === couponId)
      return coupon !== undefined && take(toggleCoupon(promotions.value, coupon, onlyOneActivity))
    },
    searchCoupon,
    togglePoints,
    editPoints,
  }
}

export type OrderPromotions = ReturnType<typeof useOrderPromotions>
