/*
 * Builds the questions that stand before a save. A builder takes the edited document and gives a
 * Check, which yields true where the save may go on. What cannot be accepted is refused with an
 * alert through passesWithout; what is merely doubtful is put to the user, who may go on. Batch,
 * serial number and stock checks are milder on a draft. The stock check also writes the counts it
 * has read back to the store.
 */
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { showAlert, showChoice, showConfirm, withSpinner } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { getGoodsListStoredCount } from '@/domain/lines/goodsDetails'
import { checkGoodsQuantityLimit, describeLimitReport } from '@/domain/lines/rules/limits'
import { asSent } from '../rules/payments'
import { checkBasicIsEmpty } from '../rules/saveChecks'
import {
  goodsShortOfStock,
  linesOverSerialNos,
  linesRedatingBatch,
  linesShortOfBatch,
  linesShortOfSerialNos,
  linesWithoutBatch,
} from '../rules/stockCheck'
import { judgedStock } from '../settings'
import type { EditorWith } from './editor'
import { refuseIfOvertaken } from './overtaken'
import type { Check, EditedDocument } from './types'

/**
 * The answer of showChoice that stops the save. It stands for 取消, the first of goOnButtons, so
 * that order matters; any other answer goes on.
 */
const CANCEL = 1

/**
 * Undefined, false and an empty text all pass. Otherwise the alert is awaited first, and the
 * answer is false.
 */
export async function passesWithout(objection: string | false | undefined): Promise<boolean> {
  if (objection) await showAlert(objection)
  return !objection
}

export const goOnButtons = ({ kind }: EditedDocument, isDraft: boolean) =>
  ['取消', isDraft ? '继续保存' : `继续${kind.texts.action}`] as const

export const checkInputLimits =
  ({ store }: EditedDocument): Check =>
  () =>
    passesWithout(
      describeLimitReport(checkGoodsQuantityLimit(store.lines, store.policy), store.policy),
    )

/**
 * The sold limit is looked at only once checkBasicIsEmpty gives nothing, so the user is told of
 * one objection at a time.
 */
export const checkBasics =
  ({ store, header, amounts, paying }: EditorWith<'amounts' | 'paying'>): Check =>
  () =>
    passesWithout(
      checkBasicIsEmpty({
        depotId: header.depotId,
        lineCount: store.sums.lineCount,
        clientName: paying.party.value.name,
        clientBanlance: paying.party.value.banlance ?? 0,
        payments: paying.payments.value.map(asSent),
        totalInvoiceAmount: amounts.totalInvoiceAmount.value,
      }) ?? paying.checkSoldLimit(),
    )

export const confirmCompareDatesByParts =
  ({ header }: { header: { businessTime: number } }): Check =>
  async () => {
    // Both sides are cut to the day, so 00:05 and 23:50 of one date agree, while two minutes
    // across midnight raise the question.
    const businessDay = dateFormat(header.businessTime, DATE)
    const today = dateFormat(Date.now(), DATE)
    if (businessDay === today) return true
    return showConfirm(`业务日期${businessDay}与设备当前日期${today}不符，是否继续？`, {
      buttons: ['取消', '继续'],
    })
  }

export const checkGoodsBatch =
  ({ store, kind, booked }: EditedDocument, lines = () => store.lines): Check =>
  async ({ isDraft }) => {
    if (!setting('goodsBatchEnable')) return true
    // Lines that take no stock are checked for a draft too, so a batch with conflicting dates is
    // not even stored as one.
    const [redating] = linesRedatingBatch(lines().filter((line) => !kind.takesStock(line)))
    if (redating) {
      const { name, batch } = redating
      return passesWithout(`【${name}】的批次${batch?.batchSn}有不同的日期，请改正日期或批次号`)
    }
    // A draft may still lack its batches or exceed them.
    if (isDraft) return true
    const [without] = linesWithoutBatch(lines())
    if (without) return passesWithout(`【${without.name}】开启了批次功能,请选择对应批次信息`)
    const [short] = linesShortOfBatch(lines().filter(kind.takesStock), booked?.held)
    const { batchShort = '商品批次库存不足,请采购后销售' } = kind.texts
    return passesWithout(short && `【${short.name}】${batchShort}`)
  }

/**
 * Pieces beyond the quantity would leave the books without being sold. Unlike the other questions,
 * the one about missing numbers lets the save go on when it is merely closed.
 */
export const checkGoodsSerialQuantity =
  (edited: EditedDocument): Check =>
  async ({ isDraft }) => {
    const { lines } = edited.store
    // Too many numbers stop only a completed document; too few raise the question for a draft as
    // well.
    const [over] = isDraft ? [] : linesOverSerialNos(lines)
    if (over) return passesWithout(`【${over.name}】选择的序列号数量不能超过商品数量`)
    if (linesShortOfSerialNos(lines).length === 0) return true
    const question = '商品选中的序列号数量小于商品的数量，是否继续?'
    return (await showChoice(question, goOnButtons(edited, isDraft))) !== CANCEL
  }

/** Reads the stock afresh with `getCounts`, and shows it on the lines. */
export const checkGoodsStore =
  (
    edited: EditedDocument,
    getCounts = getGoodsListStoredCount,
    askToGoOn = (isDraft: boolean) =>
      showConfirm('商品库存不足，是否继续?', { buttons: goOnButtons(edited, isDraft) }),
  ): Check =>
  async ({ isDraft }) => {
    const { store, header, kind, booked, saved } = edited
    const goodsSns = store.entries.map(({ goodsSn }) => goodsSn)
    const counts = await withSpinner(getCounts(header.depotId ?? 0, goodsSns))
    const rows = [...counts].map(([goodsSn, figures]) => ({ goodsSn, ...figures }))
    // Done before anything is judged, so the lines show the new counts even if the user then
    // cancels.
    store.refreshStock(rows)

    const stock = new Map(rows.map((row) => [row.goodsSn, judgedStock(row)]))
    const short = goodsShortOfStock(store.lines.filter(kind.takesStock), stock, booked?.held)
    if (short.length === 0) return true
    const { ordersSn, optimisticLockVersion } = saved.value ?? {}
    // Awaited before the question: if this rejects, the user is not asked about the stock at all.
    if (ordersSn) await refuseIfOvertaken(optimisticLockVersion, kind.getStanding(ordersSn))
    if (isDraft || setting('saleNegativeStore')) return askToGoOn(isDraft)
    return passesWithout(
      `有商品库存不足，如需继续${kind.texts.action}，请在“系统配置”中启用负库存出售。`,
    )
  }
