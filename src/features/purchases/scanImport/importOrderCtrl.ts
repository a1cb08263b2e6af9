/*
 * Turns a supplier's order that has already been read into a draft purchase order, and holds the
 * screen's state until then. The rows become reactive here and are shared with the row decisions,
 * which change them in place, and the totals follow from them. Submitting passes a chain of checks
 * and questions, and each can end the import before the request goes out with the goods, the
 * header and the sync flags. Once the draft's number is known, leaving asks nothing more.
 */
import { computed, markRaw, reactive, ref, shallowRef, toRaw } from 'vue'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import { brands, categories, units } from '@/domain/goods/api/dictionaries'
import { markGoodsStale } from '@/domain/goods/staleMarks'
import { pickSupplier } from '@/features/suppliers/pickers/suppliers'
import {
  saveOrUpdateUserConfig,
  userConfigRecord,
  userConfigText,
} from '@/foundation/core/commonDataInterface'
import type { SaveTicket } from '@/foundation/core/http'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import {
  defineWindow,
  markStale,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { markChanged } from '@/foundation/widgets'
import { SYNC_FLAGS, type SyncSettings } from '../importTypes'
import { add, goodsToImport, importTotals, isCounted } from '../rules/importRows'
import { importGoodsByScanCode } from './api'
import { askAboutBarCodes, askAboutBinding, mayTakeNumbers } from './importQuestions'
import type { Intake } from './intakeCtrl'
import { useRowDecisions } from './useRowDecisions'

const openSyncSettings = defineWindow(() => import('./SyncSettingsWindow.vue'))

const SYNC_KEY = 'importGoodsSyncSetting'

/** Who has never chosen takes everything over. */
function useSyncSettings() {
  // Without saved text every flag starts as 1. With a saved record only an exact 1 stays on, so a
  // flag that the record lacks counts as 0, not as never chosen.
  const saved = userConfigText(SYNC_KEY) && userConfigRecord(SYNC_KEY)
  const flags = Object.keys(SYNC_FLAGS).map((flag) => [flag, !saved || saved[flag] === 1 ? 1 : 0])
  const syncSettings = shallowRef(Object.fromEntries(flags) as SyncSettings)

  async function showSyncSettingsModal() {
    const chosen = await openSyncSettings({ settings: syncSettings.value })
    if (!chosen) return
    // The choice counts for this import before it is stored, so a failed save costs only a toast.
    syncSettings.value = chosen
    await saveOrUpdateUserConfig(SYNC_KEY, chosen, { ignoreError: true }).catch(() =>
      toastShow('服务器开了个小差！'),
    )
  }

  return { syncSettings, showSyncSettingsModal }
}

export function useImportOrder(intake: Intake) {
  const { beforeLeave, replace } = useScreen()
  const { order, isMatchGoodsSn } = intake
  // What the supplier sent never changes, and need not be watched.
  intake.rows.forEach((row) => markRaw(row.upstream))
  // The proxies wrap the intake's own row objects. Changes must go through these proxies, since a
  // write to the raw object would not update the screen or the totals.
  const rows = intake.rows.map((row) => reactive(row))
  // Nothing else in a row changes the totals, and need not be watched.
  const counted = computed(() => rows.filter(isCounted).map((row) => toRaw(row)))
  // The rows arrive raw, so what importTotals reads from them is not tracked. A new total comes
  // when something that isCounted reads has changed, because counted then yields a fresh array.
  const totals = computed(() => importTotals(counted.value, order, moneyPlaces()))
  const { syncSettings, showSyncSettingsModal } = useSyncSettings()

  const storehouse = shallowRef(intake.storehouse)
  async function chooseStorehouse() {
    storehouse.value =
      (await pickStorehouse({ selectedId: storehouse.value?.id })) ?? storehouse.value
  }

  // An id of 0 counts as no supplier, like a missing one. A bound supplier can't be changed here,
  // and the request doesn't ask to bind it again.
  const bound = order.supplierId
    ? { id: order.supplierId, text: order.supplierName ?? '' }
    : undefined
  const supplier = shallowRef(bound)
  async function chooseSupplier() {
    if (bound) return toastShow('本单据所属商家已绑定该供应商,不可修改')
    supplier.value =
      (await pickSupplier({ forOrder: true, selectedId: supplier.value?.id })) ?? supplier.value
  }

  /** The draft that the import has made. From then on the screen only leads to it. */
  const purchaseSn = ref<string>()
  // The number is looked at on leaving, not on setup. Once it is set, the left side is true and
  // the question is skipped.
  beforeLeave(
    async () =>
      purchaseSn.value !== undefined ||
      showConfirm('导入未完成，是否退出？', { title: '温馨提示' }),
  )
  const goPurchase = () =>
    replace('eventmenu.purchaseEdit', {
      purchaseSn: purchaseSn.value,
    })

  const mayImportAgain = async () =>
    !order.purchaseSn ||
    showConfirm(`该单据已导入为采购单 ${order.purchaseSn}，是否再导入一次？`, {
      buttons: ['取消', '再次导入'],
    })

  /** What she said about repeated barcodes holds for an import that is sent again. */
  let lastBarCodeRule: number | undefined

  /** What becomes of the order itself, beside its goods. */
  const orderToImport = (chosen: { id: number; text: string }) => ({
    sourceCid: order.supplierCid,
    ordersSn: order.orderSn,
    bindSupplierId: chosen.id,
    bindSupplierName: chosen.text,
    storehouseId: storehouse.value?.id,
    purchaseOtherCost: order.otherCost || undefined,
    purchaseOtherAccountItem: order.otherCostAccountItem,
    purchaseDiscountPrice: order.discountPrice || undefined,
    purchaseDiscount: order.discount || undefined,
    purchaseTotalAmount: totals.value.goodsAmount,
    purchaseTrueTotalAmount: totals.value.orderAmount,
  })

  // The checks that need no request come first, then the questions that may need one. Every early
  // return leaves purchaseSn unset, so the user can correct something and submit again.
  async function importGoods(ticket: SaveTicket) {
    const isAnonymous = order.isAnonymousClient === 1
    const chosen = supplier.value
    if (!chosen) return toastShow(isAnonymous ? '供应商不能为空' : '请选择供应商')
    const goods = goodsToImport(rows, isMatchGoodsSn)
    if (goods.length === 0) return toastShow('当前无商品导入,请检查!')
    if (!(await mayImportAgain())) return

    // Three answers are possible: true binds, false imports without binding, undefined means
    // cancelled. The check below therefore compares with undefined, as a plain falsy test would
    // also stop an import without binding. An anonymous order counts as true unasked.
    const binds = isAnonymous || (await askAboutBinding(order.supplierCid, chosen))
    if (binds === undefined) return
    // After a lost answer, the numbers and barcodes may be taken by that very import.
    const added = ticket.pendingKey ? [] : goods.filter(({ importType }) => importType === add.val)
    // On a resend the list is empty, and mayTakeNumbers then agrees without a request or a
    // question.
    if (!(await mayTakeNumbers(added, isMatchGoodsSn))) return
    // A resend reuses the former answer if there is one. Both this fallback and the check below
    // take 0 for no answer, so a rule's value must not be 0.
    const barcodeProcessingRule =
      (ticket.pendingKey && lastBarCodeRule) || (await askAboutBarCodes(added, isMatchGoodsSn))
    if (!barcodeProcessingRule) return
    // Kept before the request starts, so that it is still there when the request fails and is sent
    // again.
    lastBarCodeRule = barcodeProcessingRule

    // Binding is requested only if it was agreed to and the order had no supplier: for an
    // anonymous order that came with supplier 7, binds is true but 0 is sent. The sync flags are
    // spread before the last two members, which would win over flags of the same name.
    const imported = await importGoodsByScanCode(
      {
        ...orderToImport(chosen),
        isBindSupplier: binds && !bound ? 1 : 0,
        importGoods: goods,
        ...syncSettings.value,
        isGeneratePurchaseOrder: 1,
        barcodeProcessingRule,
      },
      ticket,
    ).finally(() => {
      // New goods bring their categories, brands and units with them.
      for (const made of [brands, categories, units]) markChanged(made)
      // This runs after a failed request too, since an import whose answer was lost may still have
      // been carried out.
      markStale('goods')
      markStale('documents')
    })
    // Reached only after success, and needed only if at least one row made new goods. Linked rows
    // insert none.
    if (goods.some(({ importType }) => importType === add.val))
      markGoodsStale({ change: 'inserted' })
    // Set before the question, so that a user who stays here already has the draft to go to and
    // can leave unasked.
    purchaseSn.value = imported.purchaseSn
    const question = `已成功导入${imported.count}个商品，并转为采购草稿单，是否前往确认采购？`
    return showConfirm(question, { title: '温馨提示', buttons: ['取消', '前往采购'] })
  }

  const { saving, run } = useSave()

  async function submitImportGoods() {
    if (await run(importGoods)) await goPurchase()
  }

  return {
    rows,
    totals,
    supplier,
    chooseSupplier,
    storehouse,
    chooseStorehouse,
    showSyncSettingsModal,
    purchaseSn,
    saving,
    submitImportGoods,
    goPurchase,
    ...useRowDecisions(rows, intake),
  }
}
