/*
 * Checks a transfer, turns it into the request and saves it as a draft or for good, with an extra
 * path that saves a draft and opens a sale from it. The shared save flow is given the checks, the
 * sender and the follow-up steps; the checks and the sender read the order when they run, so they
 * see the latest edits. The header last received is kept between saves, because the next request
 * is built on top of it.
 */
import { setting } from '@/domain/company/settings'
import {
  checkGoodsBatch,
  checkGoodsStore,
  checkInputLimits,
  confirmCompareDatesByParts,
  goOnButtons,
  passesWithout,
} from '@/domain/documents/editor/checks'
import type { Check } from '@/domain/documents/editor/types'
import { useSaveFlow } from '@/domain/documents/editor/useSaveFlow'
import type { Unsaved } from '@/domain/documents/editor/useUnsaved'
import type { Sent } from '@/foundation/core/http/sent'
import { product, toNumber } from '@/foundation/core/numbers/exact'
import { goByName, showConfirm, withSpinner } from '@/foundation/platform'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { inMainUnits } from '../../rules/quantities'
import { getTransfer, saveTransfer, type TransferSave } from '../api'
import { saleCopyOf } from '../saleCopy'
import type { TransferHeader } from '../types'
import { TRANSFER_EDITOR } from './editorKind'
import type { TransferParts } from './useTransferParts'

/**
 * Gives the text for the first thing missing, or false when nothing is. The in warehouse can
 * become empty again after a refused save, when the list read anew no longer has it; the next save
 * then stops here.
 */
function missingPart({ header: { depotId, inDepotId }, store }: TransferParts) {
  if (!depotId) return '请选择调出仓库'
  if (!inDepotId) return '请选择调入仓库'
  if (depotId === inDepotId) return '调出仓库和调入仓库不能相同'
  return store.sums.lineCount === 0 && '请选择商品！'
}

/**
 * `spare` is the quantity in main units less the serial numbers chosen. With 5 pieces, 6 numbers
 * give -1 and are refused even for a draft; 3 numbers give 2, which passes for a draft and is
 * asked about otherwise. Without any serial-numbered goods it passes.
 */
const checkSerialNos =
  (order: TransferParts): Check =>
  async ({ isDraft }) => {
    const goods = order.store.entries
      .filter((entry) => entry.serialnoEnable)
      .map(({ name, goodsSn, unitList }) => ({
        name,
        spare: inMainUnits(unitList) - order.tracked.serialNosOf(goodsSn).length,
      }))
    const over = goods.find(({ spare }) => spare < 0)
    if (over) return passesWithout(`【${over.name}】选择的序列号数量不能超过调拨数量`)
    if (isDraft || goods.every(({ spare }) => spare === 0)) return true
    const buttons = goOnButtons(order, isDraft)
    return showConfirm('商品选中的序列号数量小于商品的数量，是否继续?', { buttons })
  }

/**
 * Lines of the same goods in different units all get the one batch chosen for those goods.
 */
const linesWithBatch = ({ store, tracked }: TransferParts) =>
  store.lines.map((line) => ({ ...line, batch: tracked.batchOf(line.goodsSn) }))

function toSave(order: TransferParts, stored: Sent<TransferHeader>): TransferSave {
  const { store, tracked } = order
  const { depotId = 0, inDepotId, businessTime, remark, isWout = false } = order.header
  const { id, ordersSn: orderNo, optimisticLockVersion } = order.saved.value ?? {}
  // `stored` is spread first so that the edited fields win over it. A line of 3 at rate 12 goes
  // out with a `trueQuantity` of 36. Serial numbers are gathered from the entries, not the lines,
  // so goods with several unit lines send theirs once.
  return {
    storeTransferOrder: {
      ...stored,
      id,
      orderNo,
      optimisticLockVersion,
      outStorehouseId: depotId,
      outStorehouseName: order.heading.depotName.value,
      inStorehouseId: inDepotId,
      inStorehouseName: order.inDepot.value?.name,
      businessTime,
      remark,
    },
    goods: linesWithBatch(order).map(({ goodId, goodsSn, unitId, rate, quantity, ...line }) => ({
      goodId,
      goodsSn,
      unitId,
      rate,
      quantity,
      trueQuantity: toNumber(product(quantity, rate)),
      truePrice: store.pricing && line.truePrice,
      batchId: line.batch?.batchId,
    })),
    isWout,
    goodsSerialnoList: store.entries.flatMap(({ goodsSn }) =>
      tracked
        .serialNosOf(goodsSn)
        .map(({ serialNo, remark }) => ({ storehouseId: depotId, goodsSn, serialNo, remark })),
    ),
  }
}

export function useTransferSave(order: TransferParts, unsaved: Unsaved) {
  let stored = order.opening.stored ?? {}
  let isSelling = false

  /** Nothing has moved, so the goods are sold from the out warehouse. */
  async function openSale(orderNo: string) {
    // The lines are read back from the saved draft rather than taken from the editor.
    const { goodsGroup } = await withSpinner(getTransfer(orderNo))
    await goByName(industryRouter.saleEdit, saleCopyOf(order.header.depotId, goodsGroup))
  }

  const save = useSaveFlow(order, unsaved, {
    kind: TRANSFER_EDITOR,
    prepare: order.prepare,
    checks: [
      () => passesWithout(missingPart(order)),
      checkInputLimits(order),
      ...(setting('autoRefreshDateSwitch') ? [confirmCompareDatesByParts(order)] : []),
      checkGoodsBatch(order, () => linesWithBatch(order)),
      checkSerialNos(order),
      checkGoodsStore(order, undefined, () =>
        showConfirm('调出仓库商品库存不足，是否继续?', { buttons: ['取消', '继续保存'] }),
      ),
    ],
    send: (saveType, ticket) => saveTransfer(saveType !== 'confirm', toSave(order, stored), ticket),
    afterRefusal: order.readInDepotsAgain,
    // Fields of the new header replace the old ones, and those it lacks are kept for the next
    // save.
    take: ({ header }) => (stored = { ...stored, ...header }),
    afterDraft: async ({ ordersSn }) => isSelling && openSale(ordersSn),
    waitsForPictures: true,
    doneText: () => '库存调拨成功！',
  })

  async function sell() {
    // Without this, the flag would be set during a save already running, and that draft could open
    // a sale too.
    if (save.working.value) return
    isSelling = true
    // Reset on failure as well, so that a later plain draft save does not open a sale.
    await save.saveDraft().finally(() => (isSelling = false))
  }

  return { ...save, sell }
}
