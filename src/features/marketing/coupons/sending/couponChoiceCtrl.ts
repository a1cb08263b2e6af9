/*
 * Lets the user tick a limited number of coupons for one client and then gives them in one of two
 * ways. With announces the choice moves on to the sending window; otherwise a confirmation is
 * enough and they are sent at once. Either way emit gets the coupons only after they were given,
 * so backing out emits nothing.
 */
import { computed, ref } from 'vue'
import { findClient } from '@/features/clients/api'
import type { CouponTaker } from '@/features/clients/couponSending'
import { identified } from '@/foundation/core/http/identified'
import { usableNumber } from '@/foundation/core/text/phoneNumbers'
import { showConfirm, toastShow, useSave, whileHere } from '@/foundation/platform'
import { useTicks } from '@/foundation/widgets'
import type { Coupon, ListedCoupon, SendTarget } from '../types'
import { openSending } from './openSending'
import { sendCoupons } from './sendCoupons'

const MOST_COUPONS = 10

export interface CouponChoiceProps {
  client: CouponTaker
  /** Offers to tell the client. Otherwise the user is only asked whether to go on. */
  announces?: boolean
}

/**
 * The client is looked up only where the number is undefined. An empty number counts as known, so
 * no request is made and a missing name then stays empty.
 */
async function targetOf({ id, clientName, cellphone }: CouponTaker): Promise<SendTarget> {
  const known = cellphone === undefined ? await findClient(id) : undefined
  return {
    clientId: id,
    targetCellphone: usableNumber(cellphone ?? known?.cellphone) ?? '',
    targetName: clientName ?? known?.clientName ?? '',
  }
}

export function useCouponChoice(
  { client, announces }: CouponChoiceProps,
  emit: (sent: Coupon[]) => void,
) {
  const status = ref<0 | 1>(1)
  const ticks = useTicks<ListedCoupon>({ rows: ref([]), key: ({ id = '' }) => id })
  const chosen = computed(() => ticks.selected.value.map((coupon) => identified(coupon, 'id')))
  const { saving, run } = useSave()

  function updateChooseSelectedCoupons(listed: ListedCoupon) {
    const coupon = identified(listed, 'id')
    if (!coupon.canReceive) return toastShow('不可发放')
    // Only adding is limited: with 10 chosen an eleventh is refused, but one of the ten can still
    // be unticked.
    if (!ticks.has(coupon) && chosen.value.length >= MOST_COUPONS) {
      return toastShow(`最多选择${MOST_COUPONS}个优惠券`)
    }
    ticks.toggle(coupon)
  }

  const sendAtOnce = () =>
    run(async (ticket) => {
      const isSure = await showConfirm('确定将优惠券发送给客户？', {
        title: '确认发送',
        buttons: ['取消', '确认发送'],
      })
      if (!isSure) return
      await sendCoupons({ coupons: chosen.value, targets: [await targetOf(client)] }, ticket)
      emit(chosen.value)
    })

  async function announce() {
    // Taken before the waits, so that the coupons sent and the coupons emitted are the same list
    // even if the ticks change meanwhile.
    const coupons = chosen.value
    const target = await whileHere(targetOf(client))
    if (await openSending({ coupons, targets: [target] })) emit(coupons)
  }

  function confirmSendCouponInClient() {
    if (chosen.value.length > 0) return announces ? announce() : sendAtOnce()
    toastShow(announces ? '必须选择优惠券' : '请选择要发送的优惠券')
  }

  return {
    status,
    has: ticks.has,
    chosen,
    saving,
    updateChooseSelectedCoupons,
    confirmSendCouponInClient,
  }
}
