import { setting } from '@/domain/company/settings'
import { deepCopy, isDeepEqual } from '@/foundation/core/collections/records'
import {
  type Envelope,
  settleTicket,
  hasStatusCode,
  type SaveTicket,
  StatusCode,
  isRefused,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  go,
  showAlert,
  showChoice,
  showConfirm,
  toastShow,
  withSpinner,
} from '@/foundation/platform'
import { isExistGoodsStored, saveGoods, toSavedSku } from '../api/goods'
import { findDraftFault, hasSalePriceBelowLowest } from '../rules/draft/goodsChecks'
import { type GoodsDraft, skusOf } from '../rules/draft/goodsDraft'
import { toGoodsSpuInfo } from '../rules/draft/goodsRecord'
import { changesOnBooked, mergeDrafts } from '../rules/draft/mergeDrafts'
import { isWeightDeliveryTemp } from '../publishing/api'
import { markGoodsStale } from '../staleMarks'
import { confirmOneFreeOfFreight } from '../weightNotice'
import type { GoodModel, GoodsSpuInfo, SkuItem } from '../types'
import { confirmBarCodes } from './codes/confirmBarCodes'
import { replaceTakenBarCodes, requireSkuNumbers } from './codes/generateCodes'
import type { GoodsEditor } from './editor'
import { loadStoredDraft } from './loadStoredDraft'
import { followPublishing } from './selling/followPublishing'
import { rememberWechatShopOnsaleStatus } from './selling/onSaleDefault'

const GENERATOR_OFF = 3
export const PURCHASE = 'eventmenu.purchaseEdit'

interface SavedGoods {
  /** Its first SKU. */
  goodModel: GoodModel
  isGoPurchaseEdit: boolean
}

async function numberSkus({ draft }: GoodsEditor): Promise<boolean> {
  try {
    await withSpinner(requireSkuNumbers(draft))
    return true
  } catch (error) {
    if (!hasStatusCode(error, GENERATOR_OFF)) throw error
    if (await showConfirm(error.message, { buttons: ['取消', '前往设置'] })) {
      await go('eventmenu.companyConfig', { pageType: 'config' })
    }
    return false
  }
}

/** The micro-shop would deliver goods without a weight free, where it charges by weight. */
async function passesWeightNotice({ draft }: GoodsEditor): Promise<boolean> {
  const listed = skusOf(draft).filter((sku) => sku.wechatShopOnsaleStatus)
  const weighed = draft.skuSysAttrEnable ? listed : [draft.single]
  if (listed.length === 0 || weighed.every(({ weight }) => Number(weight))) return true
  if (!(await isWeightDeliveryTemp())) return true
  return confirmOneFreeOfFreight(draft.multSpecIsOpen && draft.skuSysAttrEnable)
}

const passesLowestPrice = async (info: GoodsSpuInfo) =>
  !hasSalePriceBelowLowest(info) ||
  showConfirm('最低销售价高于销售价，是否仍要保存？', { buttons: ['取消', '保存'] })

/** Answers the tapped button's text, or "保存" where there is nothing to ask. */
async function askAboutInitialBatch({ draft, stored }: GoodsEditor): Promise<string | undefined> {
  const isSwitchedOn = draft.good.batchEnable && stored && !stored.good.batchEnable
  if (!isSwitchedOn || !setting('goodsBatchEnable')) return '保存'
  if (!(await withSpinner(isExistGoodsStored(skusOf(stored)[0]?.goodsSn ?? '')))) return '保存'
  const buttons = ['去采购', '保存']
  const question = '开启批次前的库存,记为初始批次,您可在采购单中新增批次后,对初始批次进行盘点。'
  return buttons[(await showChoice(question, buttons)) - 1]
}

/** Somebody else has saved first. The user's changes are laid over theirs, if she agrees. */
async function catchUp(editor: GoodsEditor): Promise<void> {
  const { stored, draft } = editor
  const question = '数据已被其他账号修改。您填写的内容还在，可以合并对方的修改，核对后再保存。'
  if (!(await showConfirm(question, { buttons: ['取消', '合并修改'] })) || !stored) return
  const theirs = await withSpinner(loadStoredDraft({ spuId: stored.spuId }))
  const merged = mergeDrafts(stored, draft, theirs, ServerConfig.pricePrecision)
  const cannotMerge = '对方修改了单位或规格，无法合并。是否放弃您的修改，载入最新内容？'
  const options = { buttons: ['取消', '载入'], danger: true } as const
  if (!merged && !(await showConfirm(cannotMerge, options))) return
  editor.stored = theirs
  editor.draft = deepCopy(merged ?? theirs)
  if (merged) toastShow('已合并，请核对后保存')
}

const versionsOf = (draft: GoodsDraft) =>
  skusOf(draft).map(({ id, optimisticLockVersion }) => [id, optimisticLockVersion])

/**
 * By the versions of the stored SKUs the back end tells that a colleague was faster. A save that keeps
 * none of them sends no version, so the app looks.
 */
async function isOvertaken({ draft, stored }: GoodsEditor): Promise<boolean> {
  if (!stored) return false
  const storedIds = skusOf(stored).map(({ id }) => id)
  if (skusOf(draft).some(({ id }) => storedIds.includes(id))) return false
  const latest = await withSpinner(loadStoredDraft({ spuId: stored.spuId }))
  return !isDeepEqual(versionsOf(stored), versionsOf(latest))
}

async function passesChecks(editor: GoodsEditor): Promise<boolean> {
  const fault = findDraftFault(editor.draft)
  if (fault) toastShow(fault, { position: 'center' })
  return !fault && numberSkus(editor)
}

/** What each editor sent last, to tell what the user has changed since an answer was lost. */
const lastSent = new WeakMap<GoodsEditor, { draft: GoodsDraft; info: GoodsSpuInfo }>()

/**
 * The first SKU that the open attempt has booked, if any. Where the server cannot tell, the attempt
 * goes again as it was: changes sent under its key could be answered with its first reply, and be lost.
 */
async function bookedByOpenAttempt(info: GoodsSpuInfo, ticket: SaveTicket) {
  const { pendingKey } = ticket
  const outcome = await settleTicket(ticket)
  if (outcome) {
    return outcome.booked ? toSavedSku(info, outcome.reply as Sent<Envelope<SkuItem[]>>) : undefined
  }
  try {
    const sku = await saveGoods(info, ticket)
    // It stays open until the editor has gone over to the booked record.
    ticket.pendingKey = pendingKey
    return sku
  } catch (error) {
    if (isRefused(error)) return undefined
    throw error
  }
}

/**
 * An attempt that lost its answer may be booked while the user has gone on. Its reply must not pass
 * for the save of her changes: the editor goes over to the booked record, with them laid on top.
 */
async function goesOnWithBooked(editor: GoodsEditor, ticket: SaveTicket): Promise<boolean> {
  const sent = lastSent.get(editor)
  if (!ticket.pendingKey || !sent || isDeepEqual(sent.draft, editor.draft)) return false
  const sku = await withSpinner(bookedByOpenAttempt(sent.info, ticket))
  if (!sku) return false
  const booked = await withSpinner(loadStoredDraft({ id: sku.id, spuId: sku.spuId }))
  editor.stored = booked
  editor.draft = deepCopy(changesOnBooked(sent.draft, editor.draft, booked))
  markGoodsStale()
  await showAlert('上一次提交已经保存成功，之后的修改还没有保存，请核对后再保存。')
  ticket.pendingKey = undefined
  return true
}

/** Gives nothing when the back end refuses the goods, and the user has been told why. */
async function sendGoods(editor: GoodsEditor, info: GoodsSpuInfo, ticket: SaveTicket) {
  rememberWechatShopOnsaleStatus(editor.draft)
  lastSent.set(editor, deepCopy({ draft: editor.draft, info }))
  editor.logStep('保存商品', { spuId: info.id ?? '', skuCount: info.goodsSkuInsertDTOList.length })
  try {
    return await withSpinner(saveGoods(info, ticket))
  } catch (error) {
    if (hasStatusCode(error, StatusCode.changedMeanwhile)) await catchUp(editor)
    else if (isRefused(error)) await showAlert(error.message)
    else throw error
    return undefined
  }
}

/** One save from the checks to the answer. Gives nothing when it was stopped on the way. */
export async function saveGoodFun(
  editor: GoodsEditor,
  ticket: SaveTicket,
): Promise<SavedGoods | undefined> {
  if ((await goesOnWithBooked(editor, ticket)) || !(await passesChecks(editor))) return undefined
  // An attempt whose answer was lost may be stored, and would be its own duplicate.
  const isFirstAttempt = !ticket.pendingKey
  // The sheet's own answer, or the reading that followed it, may have been lost.
  if (editor.wasShared && isFirstAttempt) await followPublishing(editor)
  if (isFirstAttempt && (await isOvertaken(editor))) {
    await catchUp(editor)
    return undefined
  }
  const batchAnswer = await askAboutInitialBatch(editor)
  if (!batchAnswer || batchAnswer === '取消') return undefined
  if (isFirstAttempt && !(await passesWeightNotice(editor))) return undefined
  // Where that fails, she is asked about the codes that others have too.
  if (isFirstAttempt) await withSpinner(replaceTakenBarCodes(editor.draft)).catch(() => {})
  const clientItemIds = editor.clientItems?.map((item) => item.id)
  const info = toGoodsSpuInfo(editor.draft, clientItemIds ?? [])
  if (isFirstAttempt && !(await passesLowestPrice(info))) return undefined
  if (isFirstAttempt && !(await confirmBarCodes(editor, info))) return undefined
  const goodModel = await sendGoods(editor, info, ticket)
  return goodModel && { goodModel, isGoPurchaseEdit: batchAnswer === '去采购' }
}
