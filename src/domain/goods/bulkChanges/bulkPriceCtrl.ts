/*
 * Holds the state of the bulk price form and sends it as one request for all given goods. The
 * user's rights decide which own prices are offered, and the client items' prices are added as
 * further rows once they have loaded. Saving builds the request from goods, content and rows,
 * checks it, asks for confirmation and calls onSaved only after the server has accepted it.
 */
import { computed, reactive, ref } from 'vue'
import { getClientItems } from '../api/clientItems'
import { getUserAccResource } from '@/foundation/core/appContext'
import { showConfirm, toastShow, type useSave, withSpinner } from '@/foundation/platform'
import type { Option } from '@/foundation/widgets'
import { batchAllGoodsPrice } from '../api/list'
import { type BatchGoods, PriceType } from '../types/list'
import {
  type BatchPriceContent,
  dividesByZero,
  newPriceRow,
  OWN_PRICE,
  type PriceRow,
  toPriceRequest,
} from '../rules/bulkPrice'

export interface BulkPriceProps {
  goods: readonly BatchGoods[]
  /** The screen's, so that a lost answer is still looked into after the window was closed. */
  save: ReturnType<typeof useSave>
}

const OWN_PRICES = [
  { name: '采购价', priceType: PriceType.purchase, right: 'goodsManPurchasePrice' },
  { name: '销售价', priceType: PriceType.sale, right: 'goodsManWholesalePrice' },
  { name: '最低销售价', priceType: PriceType.lowest, right: 'goodsManWholesalePrice' },
] as const

export function useBulkPrice({ goods, save }: BulkPriceProps, onSaved: () => void) {
  const content = reactive<BatchPriceContent>({
    isAdjustment: false,
    remark: '',
    isCoverRemark: false,
  })
  // The same filtered list yields the rows and the bases, so a price the user has no right to
  // appears neither as a target nor as a base.
  const offered = OWN_PRICES.filter(({ right }) => getUserAccResource(right))
  const priceList = reactive(offered.map(({ name, priceType }) => newPriceRow(name, priceType)))
  const clientItemPriceList = ref<PriceRow[]>([])
  const rows = computed(() => [...priceList, ...clientItemPriceList.value])

  async function getAllClient() {
    // A failed load leaves this list empty, and the own prices can still be changed.
    const items = await getClientItems({ priceEnable: true }).catch(() => [])
    // A client item's id takes the place that the price type has in the own rows.
    clientItemPriceList.value = items.map(({ id, name }) => newPriceRow(name, id))
  }
  if (getUserAccResource('goodsManWholesalePrice')) void getAllClient()

  const bases: Option<number>[] = offered.map(({ name, priceType }) => ({
    value: priceType,
    text: `原${name}`,
  }))

  // It reads as on only while each row is on, so one row switched off turns it off. Setting it
  // writes through to the rows of both lists, but rows that load later keep their own initial
  // value.
  const isSynAllUnitPrice = computed({
    get: () => rows.value.every((row) => row.synUnitPrice),
    set: (isOn) => rows.value.forEach((row) => (row.synUnitPrice = isOn)),
  })

  const saveGoodsBatchPrice = () =>
    save.run(async (ticket) => {
      const request = toPriceRequest(goods, content, rows.value)
      // The check works on the finished request and comes before the question, so nobody confirms
      // a change that cannot be sent.
      if (dividesByZero(request)) return toastShow('调价类型为【除】时，数值不能为0')
      const question = '将对已选商品的价格进行统一修改？'
      if (!(await showConfirm(question, { buttons: ['取消', '确认'] }))) return
      const reply = await withSpinner(batchAllGoodsPrice(request, content.isAdjustment, ticket))
      // A refusal skips onSaved. The server's text is appended after a comma, and left out if it
      // is empty.
      if (reply.statusCode !== 1) {
        return toastShow(['批量修改价格失败', reply.content].filter(Boolean).join())
      }
      toastShow('已完成批量改价')
      onSaved()
    })

  return {
    content,
    priceList,
    clientItemPriceList,
    bases,
    clientBases: [...bases, { value: OWN_PRICE, text: '原分类价' }],
    isSynAllUnitPrice,
    saveGoodsBatchPrice,
  }
}
