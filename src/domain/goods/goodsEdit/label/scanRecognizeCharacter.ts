/*
 * Reads name, number and price from a photo of a label and puts them into the draft, then tells
 * the user whether anything was filled in. A name or price that is already there is kept. The
 * price goes to the first unit, and may be carried on to the other units that have none.
 */
import { tip } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, toastShow } from '@/foundation/platform'
import { runRecognizeCharacter } from '@/foundation/services/labels/recognizeCharacter'
import { enterPrice, isSet, priceOf } from '../../rules/unitPrices'
import type { GoodsEditor } from '../editor'

const showTip = defineWindow(() => import('./LabelTip.vue'))

const isTipDue = tip('isShowRecognizeCharacterScanPopup', { for: 'user', closed: 'false' })

/** Answers whether the price went in. One that the user has entered stays. */
function takePrice({ draft, isAutoGetPrice }: GoodsEditor, typed: string): boolean {
  const [unit, ...others] = draft.unitList
  const { single } = draft
  if (!typed || !unit || isSet(priceOf(single.units, unit.key, 'salePrice'))) return false
  const blank = others.filter(({ key }) => !isSet(priceOf(single.units, key, 'salePrice')))
  const entry = { kind: 'salePrice', unit, typed } as const
  // Only an explicit false stops the conversion; an undecided user gets it. With three units of
  // which the second has a price, only the third follows the first.
  const followers = isAutoGetPrice === false ? [] : blank
  single.units = enterPrice(single.units, entry, followers, ServerConfig.pricePrecision)
  return true
}

/** Fills a new goods item from a photo of its label. The first time, a tip comes first. */
export async function scanRecognizeCharacter(editor: GoodsEditor): Promise<void> {
  if (isTipDue.value) {
    // Noted before the tip opens, so the tip does not come again even if it is dismissed, which
    // ends this scan.
    isTipDue.value = false
    if (!(await showTip())) return
  }
  const label = await runRecognizeCharacter({
    key: ['name', 'goodsSn', 'retailPrice'],
    toast: '标签无商品关键信息，请手动输入！',
  })
  if (!label) return

  const { good, single } = editor.draft
  const takesName = !good.name && label.name !== ''
  if (takesName) good.name = label.name
  single.goodsSn = label.goodsSn
  // `takePrice` stands first because `||` stops at the first true value: after `takesName`, a
  // recognized name would keep the price from being entered.
  const isFilled = takePrice(editor, label.retailPrice) || takesName || label.goodsSn !== ''
  toastShow(isFilled ? '已填写识别信息，请确认后保存！' : '标签无货号信息，请手动输入！', {
    position: 'center',
  })
}
