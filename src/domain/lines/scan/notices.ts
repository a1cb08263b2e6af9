import { setting } from '@/domain/company/settings'
import { mediaPlayerInStore } from '@/foundation/services'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { isEanBarcode, validateGBCode, withoutPayCodes } from '@/foundation/core/codes/barcodes'
import type { RequestError } from '@/foundation/core/http'
import { getBarcodeInfo } from '@/domain/goods/api/codes'
import type { NewGoods } from '@/domain/goods/additions'
import { showBarcodeInfo } from '@/domain/goods/pickers'
import type { BarcodeInfo } from '@/domain/goods/types/barcodeRules'
import { go, showAlert, showConfirm, toastShow } from '@/foundation/platform'
import { isPdaDevice } from '@/foundation/plugins/deviceFacts'
import type { LinePolicy } from '../rules/policy'
import type { OrderLine } from '../rules/types'

/** In a run of scans, the next success would take a failure off the screen before it is read. */
const FAILURE_STAYS_MS = 1500
let failedAt = 0

type Added = Pick<OrderLine, 'name' | 'quantity' | 'unitName'>

export const addedText = ({ name, quantity, unitName }: Added) => `${name} +${quantity}${unitName}`

export function reportAdded(line: Added): void {
  if (Date.now() - failedAt < FAILURE_STAYS_MS) return
  toastShow(`添加成功：${addedText(line)}`, { duration: 'short', position: 'top' })
}

/** A handheld terminal waits until the user has read it. */
export async function reportNotAdded(
  message: string,
  reason: 'pdaScanAddError' | 'networkError' = 'pdaScanAddError',
): Promise<void> {
  mediaPlayerInStore.play(reason)
  failedAt = Date.now()
  if (isPdaDevice(ServerConfig.commonConfig.pdaDevice ?? [])) await showAlert(message)
  else toastShow(message, { position: 'center' })
}

/**
 * What `reportNotAdded` tells of a code that could not be looked up. It names the code, or the user
 * could not tell what to scan again.
 */
export const lostCode = (code: string, { kind, message }: RequestError) =>
  [
    `${withoutPayCodes(code)} 没有加入单据：${message}`,
    kind === 'noReply' ? 'networkError' : undefined,
  ] as const

/** What the public barcode base knows of a code that no goods carry. */
export async function findPublicRecord(code: string, { picker }: LinePolicy) {
  const mayAsk = picker.isClassic || !setting('isShowBarcodeInfoImportPopup')
  const isPublic = mayAsk && validateGBCode(code) && isEanBarcode(code)
  return isPublic ? getBarcodeInfo(code).catch(() => undefined) : undefined
}

type TakeNew = (goods: NewGoods) => void

/** Offers to create the goods of a public record. */
export async function offerImport(info: BarcodeInfo, onSaved: TakeNew) {
  mediaPlayerInStore.play('invalidBarcode')
  const good = await showBarcodeInfo({ info, hint: '还没有这个商品，可以从条码库导入' })
  if (good) await go('eventmenu.goodEdit', { good, onSaved })
}

/** Offers to create goods with a code that nobody knows. */
export async function offerNewGoods(
  code: string,
  start: { barCode: string } | { goodsSn: string },
  onSaved: TakeNew,
) {
  mediaPlayerInStore.play('invalidBarcode')
  const question = `找不到 ${code} 的商品，是否前往新增此商品？`
  if (await showConfirm(question, { buttons: ['取消', '前往新增'] }))
    await go('eventmenu.goodEdit', { ...start, onSaved })
}
