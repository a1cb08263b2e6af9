/*
 * Holds the prices and the freight of a shop order while they are edited, and saves them together.
 * A load fills the lines, the totals and a snapshot of the prices as opened; edits then replace
 * lines and raise the changed flag. On saving, the order is read again and the stored, opened and
 * edited prices are joined, so that a colleague's changes are not lost. The flag decides whether a
 * later load may overwrite what is shown.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { StatusCode } from '@/foundation/core/http'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import {
  defineWindow,
  keepBothInParts,
  showConfirm,
  showPrompt,
  toastShow,
  useSave,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { getShopOrder, updateWithDeliveryPrice } from '../api'
import {
  fixedAmount,
  type GoodsGroup,
  groupGoods,
  type PricedLine,
  totalsOf,
} from '../rules/shopOrders'
import type { PriceChange, ShopOrder } from '../types'

const openPriceWindow = defineWindow(() => import('./PriceWindow.vue'))
/**
 * The limit of 1亿 that the message on saving names. Exactly this amount still passes.
 */
const MOST = 100_000_000

type Prices = Omit<PriceChange, 'ordersSn'>

/** A line whose prices are not known keeps them. */
const pricesOf = (groups: readonly GoodsGroup[], deliveryAmount?: number): Prices => ({
  deliveryAmount,
  memberOrdersDtList: groups.flatMap(({ goods }) =>
    goods.flatMap(({ id, price, truePrice, discount }) =>
      id && price !== undefined && truePrice !== undefined && discount !== undefined
        ? { id, truePrice, discount, price: fixedAmount(price) }
        : [],
    ),
  ),
})

/** All prices go out at once, and a colleague may have changed others since the order was read. */
async function withOthersPrices(ordersSn: string, opened: Prices, edited: Prices): Promise<Prices> {
  const now = await whileHere(getShopOrder(ordersSn))
  // Brought into the same shape as the opened and edited prices, so that the three can be
  // compared.
  const stored = pricesOf(groupGoods(now.memberOrdersDtList), now.deliveryAmount)
  // An order has lines: without them, the reply tells nothing of their prices.
  const lines = stored.memberOrdersDtList.length > 0 ? stored : opened
  const { lay, layRows, ask } = keepBothInParts()
  // Lines are matched by id and not by place, as their order may differ between two reads.
  const memberOrdersDtList = layRows(
    lines.memberOrdersDtList,
    opened.memberOrdersDtList,
    edited.memberOrdersDtList,
    ({ id }) => String(id),
  )
  // Both sides carry the lines joined above, which leaves only the freight to settle between them.
  const prices = lay({ ...stored, memberOrdersDtList }, opened, { ...edited, memberOrdersDtList })
  await ask()
  return prices
}

/** The order's lines and freight as the merchant changes them. Nothing is sent until she saves. */
export function usePriceChanges(order: () => ShopOrder | undefined, mayReprice: () => boolean) {
  // Shallow, so a change inside a group would go unnoticed. Whoever changes a line has to put a
  // new array here.
  const goodsGroup = shallowRef<GoodsGroup[]>([])
  const totals = ref<{ trueTotalAmount?: number; totalQuantity: number }>({ totalQuantity: 0 })
  const deliveryAmount = ref<number>()
  const isPriceChanged = ref(false)
  let opened = pricesOf([])

  // Edits stay only while they can still be saved. If the order was paid meanwhile, they give way
  // to the loaded prices. It runs at once too, for an order that is already there.
  watch(
    order,
    (loaded) => {
      // A reload must not take away what she can still save.
      if (!loaded || (isPriceChanged.value && mayReprice())) return
      goodsGroup.value = groupGoods(loaded.memberOrdersDtList)
      // Until something is edited, the total is the one the service gave and not a sum made here.
      totals.value = {
        trueTotalAmount: loaded.trueTotalAmount,
        totalQuantity: toNumber(sum(loaded.memberOrdersDtList.map((line) => line.unitQuantity))),
      }
      deliveryAmount.value = loaded.deliveryAmount
      opened = pricesOf(goodsGroup.value, loaded.deliveryAmount)
      isPriceChanged.value = false
    },
    { immediate: true },
  )

  function take(changed: PricedLine) {
    const replaced = (line: PricedLine) => (line.id === changed.id ? changed : line)
    goodsGroup.value = goodsGroup.value.map((group) => ({
      ...group,
      goods: group.goods.map(replaced),
    }))
    // The loaded total no longer fits, so it is worked out from the lines. Freight is kept apart.
    totals.value = totalsOf(goodsGroup.value)
    isPriceChanged.value = true
  }

  async function modifyGoodsPrice({ goodName, goodsSn }: GoodsGroup, line: PricedLine) {
    const changed = await openPriceWindow({ title: `${goodName}(${goodsSn})`, line })
    // A closed window or an unchanged price leaves the order unmarked, so nothing has to be saved.
    if (changed && changed.truePrice !== line.truePrice) take(changed)
  }

  async function setDeliveryAmount() {
    const typed = await showPrompt('修改运费金额', {
      message: '请输入运费金额',
      buttons: ['取消', '确认'],
      defaultText: String(deliveryAmount.value ?? ''),
      inputmode: 'decimal',
    })
    // An empty input must not become 0, which would make the freight free. A typed 0 is a text of
    // its own and is accepted.
    const amount = typed ? Number(typed) : Number.NaN
    // Written as a negation so that NaN is turned away along with negative amounts; amount < 0
    // would let it through.
    if (!(amount >= 0) || amount === deliveryAmount.value) return
    deliveryAmount.value = fixedAmount(amount)
    isPriceChanged.value = true
  }

  const { saving, run } = useSave()
  const saveUpdatePrice = () =>
    run(async () => {
      const shown = order()
      if (!shown) return
      // An unknown total counts as 0 here and does not block saving.
      if (Math.max(totals.value.trueTotalAmount ?? 0, shown.totalAmount ?? 0) > MOST) {
        return toastShow('金额、本单金额不能超过1亿.')
      }
      const question = '您确认要修改订单商品的价格吗？'
      if (!(await showConfirm(question, { buttons: ['取消', '确认'] }))) return
      const { ordersSn } = shown
      const edited = pricesOf(goodsGroup.value, deliveryAmount.value)
      const prices = await withOthersPrices(ordersSn, opened, edited)
      const { statusCode } = await withSpinner(updateWithDeliveryPrice({ ordersSn, ...prices }))
      const isSaved = statusCode === StatusCode.success
      // After a failure the edits stay marked, so they can be sent again and no reload takes them
      // away.
      isPriceChanged.value = !isSaved
      toastShow(isSaved ? '改价成功！' : '改价失败！')
    })

  return {
    goodsGroup,
    totals,
    deliveryAmount,
    totalInvoiceAmount: computed(() => {
      // With one part unknown the sum is unknown too, and not merely the other part: 120 and 8
      // give 128, 120 and undefined give undefined.
      const parts = [totals.value.trueTotalAmount, deliveryAmount.value]
      return parts.includes(undefined) ? undefined : toNumber(sum(parts))
    }),
    isPriceChanged,
    modifyGoodsPrice,
    setDeliveryAmount,
    isSavingPrice: saving,
    saveUpdatePrice,
  }
}
