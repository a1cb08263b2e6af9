/*
 * Turns the chosen rows of an import into a purchase draft, a purchase return draft or both. The
 * rows are split into the two kinds by a computed value, on which the extra costs, the totals and
 * the checks rest. Saving first runs the checks, then stores new goods, then saves the drafts, and
 * last offers to open one of them. A paper counts as booked only after all of this has succeeded.
 */
import { computed, ref } from 'vue'
import { setting } from '@/domain/company/settings'
import { selectGoodsByGoodsSns } from '@/domain/goods/api/codes'
import { confirmSharedBarCodes } from '@/domain/goods/confirmSharedBarCodes'
import { PURCHASE, PURCHASE_RETURN } from '@/features/purchases/kinds'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { product, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import {
  checkRight,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
} from '@/foundation/platform'
import type { Road } from '../roads'
import { orderTotals } from '../rules/amounts'
import { itemsToStore, toBarCodeSummary } from '../rules/goodsRecords'
import { chosenRows, findRowFault, splitRows } from '../rules/orderOfRows'
import { costOf } from '../rules/skus'
import type { ImportItem, ImportRow, ThirdPartyImport } from '../types'
import { mayChangePrice, seesGoodsPrices } from './priceRights'
import { useSaveSteps } from './saveSteps'
import type { ImportItems } from './useImportItems'
import type { OrderHead } from './useOrderHead'

/** Whether the order's price is the one of the goods' record, which needs no right. */
function isRecordPrice(row: ImportRow): boolean {
  // A new SKU whose prices the user may not see has no record price to compare with, so only a
  // cost of 0 passes. With a factoryPrice of 12, a cost of 12 passes for a stored SKU, but not for
  // such a new one.
  const isStored = !row.isNew || seesGoodsPrices()
  return toNumber(costOf(row)) === (isStored ? toNumber(row.factoryPrice) : 0)
}

/** Whoever goes back to the rules and on again has two lists of one paper. Only one may be booked. */
const booked = new WeakSet<ThirdPartyImport>()

export function useImportSave(
  road: Road,
  paper: ThirdPartyImport,
  goods: ImportItems,
  head: OrderHead,
) {
  const { replace } = useScreen()
  const { items, places } = goods
  // Made once, outside save, so that a second attempt can still ask which items are pending from
  // the first.
  const steps = useSaveSteps(road, goods)
  const isDone = ref(false)

  const parts = computed(() => {
    // Until a supplier is chosen the rows are split at 100; choosing one recomputes them with its
    // discount.
    const discount = head.supplier.value?.discount ?? 100
    return splitRows(items.value, {
      discount,
      places: places.value,
      seesNoPrices: !seesGoodsPrices(),
    })
  })
  /** They are paid with the purchase, and count for nothing in a mere return. */
  const extras = computed(() => {
    // The amount let off turns negative here, so it can simply be added: 5 let off gives a
    // wipeZero of -5.
    const isBought = parts.value.purchase.length > 0
    const { otherAmount, letOff } = head
    return {
      otherAmount: isBought ? (otherAmount.value ?? 0) : 0,
      wipeZero: isBought ? -(letOff.value ?? 0) : 0,
    }
  })
  const totals = computed(() => orderTotals(items.value, extras.value, places.value))
  /** Without the lines whose price she is not told, the total would pass for the whole. */
  const tellsTotal = computed(() =>
    Object.values(parts.value)
      .flat()
      .every(({ price }) => price !== undefined),
  )

  function findPriceFault(): string | undefined {
    const refused = chosenRows(items.value).find(
      ({ row }) => !isRecordPrice(row) && !mayChangePrice(row),
    )
    return refused && `没有修改【${refused.item.goodsName}】价格的权限`
  }

  // Returns the first fault only, so the user mends them one at a time.
  function findFault(): string | undefined {
    const { purchase, purchaseReturn } = parts.value
    const limit = setting('orderLimitNum')
    const { otherAccountItem, supplier, depot } = head
    const rowFault = findRowFault(items.value, places.value)
    if (rowFault) return rowFault
    if (!supplier.value) return '请选择供应商！'
    if (!depot.value) return '请选择仓库！'
    // The limit holds for each draft by itself: with a limit of 200, 150 purchase lines and 120
    // return lines pass.
    if (Math.max(purchase.length, purchaseReturn.length) > limit)
      return `单据中的商品条数已超出${limit}条的限制！`
    if (extras.value.otherAmount && !otherAccountItem.value) return '请选择账目类型'
    const bought = sumBy(purchase, ({ truePrice, unitQuantity }) =>
      product(truePrice, unitQuantity),
    )
    // Lines of 100 and other costs of 10 allow 110 to be let off, which leaves 0; 120 would leave
    // -10 and is refused. Return lines do not count.
    if (bought.plus(extras.value.otherAmount).plus(extras.value.wipeZero).lt(0))
      return '抹零金额不可大于单据金额'
    return findPriceFault()
  }

  // A right is asked for only if its kind of record would be written, so a mere return needs no
  // right to purchase.
  const mayStore = (waiting: readonly ImportItem[]) =>
    (parts.value.purchase.length === 0 || checkRight('purchaseOrderSaveDraft')) &&
    (parts.value.purchaseReturn.length === 0 || checkRight(PURCHASE_RETURN.rights.edit)) &&
    (waiting.length === 0 || checkRight('goodsManEdit'))

  async function findNumberFault(waiting: readonly ImportItem[]): Promise<string | undefined> {
    const numbers = waiting.flatMap((item) => {
      const own = item.skuList.filter(({ isNew, goodId }) => isNew && !goodId)
      // A new SKU may share the number of the goods it is linked to, so those numbers are not
      // taken for used ones.
      const stored = item.relationGoodsList.map(({ goodsSn }) => goodsSn)
      // All units of a spec combination bear one number, and no other combination does.
      return uniqueArray(own, ({ propertyKey = '' }) => propertyKey)
        .map(({ goodsSn }) => goodsSn)
        .filter((goodsSn) => !stored.includes(goodsSn))
    })
    if (numbers.length === 0) return undefined
    // Finds a number that occurs twice within the import: in A1, B2, A1 the last stands at place 2
    // but is first found at 0.
    const taken = numbers.find((goodsSn, place) => numbers.indexOf(goodsSn) < place)
    // A number that the company already uses is named first; the repeated one steps in only when
    // the query finds none.
    const [used = taken] = await selectGoodsByGoodsSns(numbers)
    return used && `货号 ${used} 已被使用，请修改后再导入`
  }

  async function mayTakeBarCodes(waiting: readonly ImportItem[]): Promise<boolean> {
    const summary = toBarCodeSummary(waiting, road.records)
    return summary.skuBarCodeList.length === 0 || confirmSharedBarCodes(summary)
  }

  const { saving, run } = useSave()

  /** Everything that may be refused is asked for before anything is stored. */
  const save = () =>
    run(async (ticket) => {
      if (booked.has(paper)) return showAlert('这张单据已经导入过，请到采购历史中查看')
      const fault = findFault()
      if (fault) return toastShow(fault)
      const waiting = itemsToStore(items.value)
      if (!mayStore(waiting)) return
      // What an earlier attempt may have stored holds its own numbers and barcodes.
      const untried = () => itemsToStore(items.value).filter((item) => !steps.isPending(item))
      const numberFault = await findNumberFault(untried())
      if (numberFault) return showAlert(numberFault)
      // Where that fails, she is asked about the codes that others have too.
      await goods.replaceTakenBarCodes(untried()).catch(() => {})
      // The list is asked for anew, because replacing barcodes puts new item objects into it and
      // the earlier ones still hold the old codes.
      if (!(await mayTakeBarCodes(untried()))) return

      await steps.storeGoods(ticket)
      // Read only after the goods are stored, so the lines are built from the items as they are
      // then.
      const { purchase, purchaseReturn } = parts.value
      const header = {
        supplierId: head.supplier.value?.id ?? 0,
        depotId: head.depot.value?.id ?? 0,
        businessTime: Date.now(),
        remark: head.orderRemark.value,
        alreadyPaid: 0,
        otherCost: 0,
        wipeZero: 0,
      }
      const { otherAmount: otherCost, wipeZero } = extras.value
      const otherAccountItemId = otherCost ? head.otherAccountItem.value?.id : undefined
      // The draft takes the amount let off as a positive number, so -5 becomes 5 again. The "|| 0"
      // turns a negative zero into a plain 0.
      const costs = { otherCost, otherAccountItemId, wipeZero: -wipeZero || 0 }
      await steps.saveDraft(PURCHASE, { ...header, ...costs }, purchase, ticket)
      // The return gets the bare header with zero costs, as the extras went with the purchase.
      await steps.saveDraft(PURCHASE_RETURN, header, purchaseReturn, ticket)
      isDone.value = true
      // Marked only once both drafts are through: if a step before throws, the same paper can be
      // saved again.
      booked.add(paper)
      return offerPurchase()
    })

  async function offerPurchase(): Promise<void> {
    const drafts = [PURCHASE, PURCHASE_RETURN].flatMap((kind) => {
      const ordersSn = steps.numberOf(kind)
      return ordersSn ? `${kind.texts.name}草稿 ${ordersSn}` : []
    })
    const buttons = ['稍后查看', nextText()] as const
    const question = `已保存${drafts.join('和')}，是否前往确认？`
    if (await showConfirm(question, { title: '导入成功', buttons })) await goPurchase()
  }

  /** With two drafts the purchase opens. */
  function goPurchase() {
    const [purchaseSn, rejectPurchaseSn] = [PURCHASE, PURCHASE_RETURN].map(steps.numberOf)
    if (purchaseSn) return replace('eventmenu.purchaseEdit', { purchaseSn })
    if (!rejectPurchaseSn) return toastShow('单号异常，请重试！')
    return replace('eventmenu.purchaseReturnEdit', { purchaseSn: rejectPurchaseSn })
  }

  // Follows the choice of goPurchase: the purchase is named whenever it has a number, even beside
  // a return.
  const nextText = () => (steps.numberOf(PURCHASE) ? '前往采购' : '前往退货')

  return { saving, isDone, totals, tellsTotal, save, goPurchase, nextText }
}
