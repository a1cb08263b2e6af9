/*
 * Takes a new SKU from a form to the cloud in the middle of a count and hands it to `done` as
 * counted goods with a quantity. The reactive `good` inside the form is shared by the user, the
 * code requests, the lookups and the scanner, so slow answers check that it has not moved on
 * before they write. A save checks the fields, swaps a barcode that others have taken, inserts the
 * SKU, reports it and then blanks the form.
 */
import { watch } from 'vue'
import { setting } from '@/domain/company/settings'
import {
  findStoredBarCodes,
  generateGoodsSn,
  getBarcodeInfo,
  getNextBarcode,
} from '@/domain/goods/api/codes'
import { findGoodsSnHolder } from '@/domain/goods/api/goods'
import { markGoodsStale } from '@/domain/goods/staleMarks'
import { AppContext } from '@/foundation/core/appContext'
import { isEanBarcode, validateGBCode } from '@/foundation/core/codes/barcodes'
import { device } from '@/foundation/core/device'
import {
  accepted,
  diraServices,
  type Envelope,
  isRefused,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { cut } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { includeEmoji } from '@/foundation/core/text/texts'
import {
  messageOf,
  reportFailure,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
} from '@/foundation/platform'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { scanCode, useScanner } from '@/foundation/services'
import { toCountedGoods } from '../rules/counted'
import type { CountedGoods, WireCountGoods } from '../types'
import { BLANK_GOODS, type GoodsForm } from './goodsForm'

const TYPING_REST_MS = 1000

export interface MadeGoods {
  goods: CountedGoods
  quantity: number
}

const hasOddSigns = (text: string) => /['"]/.test(text) || includeEmoji(text)

const askFor = (what: string) =>
  device.platform === 'ios' ? `请填写${what}或切换输入法之后重新填写${what}！` : `请填写${what}！`

/**
 * Gives the first fault in this order, or undefined. A missing goods number counts as one just
 * where the industry shows that field, and a price left undefined passes as 0.
 */
function faultOf({ name, goodsSn, factoryPrice = 0 }: GoodsForm['good']) {
  if (!name.trim()) return askFor('名称')
  if (!goodsSn && AppContext.industryConfig.showGoodsSn) return askFor('货号')
  if (hasOddSigns(name)) return '商品名称不能包含特殊字符'
  if (hasOddSigns(goodsSn)) return '货号不能包含特殊字符'
  return factoryPrice < 0 ? '采购价不能为负数' : undefined
}

async function insertSku(good: GoodsForm['good'], ticket: SaveTicket) {
  // The later keys win over the spread, so the price that goes out is the cut one and not the one
  // typed.
  const goodModel = JSON.stringify({
    ...good,
    showOrder: 100,
    tradePrice: 0,
    isOnSale: 1,
    warnNumberTop: null,
    warnNumberLow: null,
    factoryPrice: cut(good.factoryPrice, ServerConfig.pricePrecision),
    year: new Date().getFullYear(),
  })
  const path = '/admin/inner/goods/goodsSkuInsert.ac'
  type Reply = Envelope<WireCountGoods>
  const saved = accepted(await diraServices.postEncode<Reply>(path, { goodModel }, { ticket }))
  const { name, goodsSn, specs } = good
  return filled<Sent<WireCountGoods>>({ name, goodsSn, specs }, saved)
}

export function useQuickAdd(
  form: GoodsForm,
  storehouseId: number,
  done: (made: MadeGoods) => void,
) {
  const { good } = form
  const { saving, run } = useSave()

  async function fillCodes() {
    // Set before the requests go out, so that a window opened again meanwhile does not ask for a
    // second set of codes.
    form.hasCodes = true
    const [barCode, goodsSn] = await Promise.all([
      getNextBarcode('sku').catch(() => undefined),
      setting('goodsSngennerator.enable') ? generateGoodsSn().catch(reportFailure) : undefined,
    ])
    form.givenBarCode = barCode
    // What the user has typed while the requests ran stays. A barcode request that failed leaves
    // the field as it is.
    good.barCode ||= barCode ?? ''
    good.goodsSn ||= goodsSn ?? ''
  }
  if (!form.hasCodes) void fillCodes()

  /** Whoever adds goods at the same time is given the same barcode, and may have saved it first. */
  async function replaceTakenBarCode() {
    const { barCode } = good
    // A barcode that the user entered is left alone, even if it is taken: it may be swapped just
    // while it is still the one given.
    if (!barCode || barCode !== form.givenBarCode) return
    const [taken] = await findStoredBarCodes([barCode])
    if (taken) good.barCode = (await getNextBarcode('sku')) ?? ''
  }

  /** It only warns: the cloud decides. */
  async function checkGoodsSn() {
    const { goodsSn } = good
    const holder = goodsSn ? await findGoodsSnHolder(goodsSn).catch(() => undefined) : undefined
    // The answer is for a number that has been typed over, so its warning would be wrong.
    if (goodsSn !== good.goodsSn) return
    good.GoodsSnIsExistMsg = holder ? `此货号已被商品【${holder}】使用！` : ''
  }

  async function fillFromPublicBase(code: string) {
    const isPublic = isEanBarcode(code) && validateGBCode(code)
    const before = good.barCode
    const info = isPublic ? await getBarcodeInfo(code).catch(() => undefined) : undefined
    // Another barcode, entered meanwhile, means other goods.
    if (!info || good.barCode !== before) return
    // Name and specs are replaced even if they were filled in. Without a barcode in the answer,
    // the code that was asked for stands.
    Object.assign(good, { name: info.goodName, specs: info.spec, barCode: info.barcode || code })
    toastShow('已为您获取到商品信息')
  }

  function afterTyping(text: () => string, work: (text: string) => unknown) {
    watch(text, (typed, _, onCleanup) => {
      const timer = setTimeout(() => work(typed), TYPING_REST_MS)
      // Runs before the next change and when the scope ends. Three keystrokes 300 ms apart thus
      // lead to one call, 1000 ms after the third.
      onCleanup(() => clearTimeout(timer))
    })
  }
  afterTyping(() => good.goodsSn, checkGoodsSn)
  // A till's scanner types into the field.
  if (isShowScannerMode()) {
    afterTyping(() => good.goodsSn, fillFromPublicBase)
    afterTyping(() => good.barCode, fillFromPublicBase)
  }

  async function scanInto(field: 'goodsSn' | 'barCode') {
    const code = await scanCode()
    if (!code) return
    good[field] = code
    await Promise.all([field === 'goodsSn' && checkGoodsSn(), fillFromPublicBase(code)])
  }

  useScanner(async (code) => {
    // An empty field takes the scan without a question.
    const mayTake =
      !good.barCode || (await showConfirm('是否替换原有条码？', { buttons: ['取消', '替换'] }))
    if (mayTake) good.barCode = code
  })

  const save = () =>
    run(async (ticket) => {
      const fault = faultOf(good)
      if (fault) return toastShow(fault, { duration: 'short' })
      // With a pending key on the ticket the barcode is not touched. A lookup that fails does not
      // hold up the save.
      if (!ticket.pendingKey) await replaceTakenBarCode().catch(() => {})
      try {
        const goods = toCountedGoods(await insertSku(good, ticket), storehouseId, 0)
        done({ goods, quantity: good.quantity ?? 0 })
      } catch (error) {
        // A refusal is shown and the form stays filled for another try. Other errors go on to
        // `run`.
        if (!isRefused(error)) throw error
        return showAlert(messageOf(error))
      }
      // The values are copied into the same object, as the watchers and the functions here hold on
      // to `good`; a new object in the form would cut them off.
      Object.assign(good, BLANK_GOODS)
      // Lets the next call of `useQuickAdd` with this form fetch fresh codes.
      form.hasCodes = false
      markGoodsStale({ change: 'inserted' })
      toastShow('新增商品成功', { duration: 'short' })
    })

  return { saving, scanInto, save }
}
