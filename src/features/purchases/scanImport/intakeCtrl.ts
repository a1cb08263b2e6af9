/*
 * Brings the user from the matching rule over the scanner to a supplier's order that is ready for
 * import. On mounting, start asks for the rule if none is set, takes the short URL from the
 * screen's parameters or a scan, and reads the order and the storehouses together. The result
 * lands in intake, or a message in failure, and start can then be called again.
 */
import { selectGoodsByGoodsSns } from '@/domain/goods/api/codes'
import { onMounted, ref, shallowRef } from 'vue'
import { getStorehouses } from '@/domain/company/api'
import { setting } from '@/domain/company/settings'
import type { Storehouse } from '@/domain/company/types'
import { userConfigRecord } from '@/foundation/core/commonDataInterface'
import { messageOf, showChoice, toastShow, useScreen } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import type { UpstreamOrder } from '../importTypes'
import { type ImportRow, isNew, renumber, sortImportGoods } from '../rules/importRows'
import { getScanImportOrderInfo, isShortUrlText, updateScanImportRuleConfig } from './api'

/** A supplier's order, read and sorted. */
export interface Intake {
  order: UpstreamOrder
  rows: ImportRow[]
  isMatchGoodsSn: boolean
  storehouse?: Storehouse
}

async function askForRule(): Promise<boolean> {
  const button = await showChoice(
    '按什么判断供应商的商品和自己的商品是同一个？以后的导入都按这个规则。',
    ['按条码匹配', '按货号匹配'],
    { title: '选择匹配规则' },
  )
  // Button 1 stores matching by barcode, button 2 by goods number. Anything not above 0 stores
  // nothing, and the false answer makes start leave the screen.
  if (button > 0) await updateScanImportRuleConfig(button === 2 ? 'matchGoodsSn' : 'matchBarCode')
  return button > 0
}

async function readOrder(shortUrl: string): Promise<Intake> {
  const isMatchGoodsSn = setting('scanImportRule') === 'matchGoodsSn'
  const [order, storehouses] = await Promise.all([
    getScanImportOrderInfo(shortUrl),
    getStorehouses(),
  ])
  const rows = sortImportGoods(order.goodsList, isMatchGoodsSn)
  if (isMatchGoodsSn) {
    const numbers = rows.filter(isNew).map((row) => row.relationGoodsSn)
    // Without an answer the rows show as they are: the import looks at their numbers again.
    await renumber(rows, numbers, selectGoodsByGoodsSns).catch(() => undefined)
  }
  // A text that is no number gives NaN, which equals no id, so the first storehouse is taken. With
  // no storehouses at all it stays undefined.
  const remembered = Number(userConfigRecord('purchaseList.depot').val)
  const storehouse = storehouses.find(({ id }) => id === remembered) ?? storehouses[0]
  return { order, rows, isMatchGoodsSn, storehouse }
}

/** From the matching rule over the scanner to the order. */
export function useIntake() {
  const screen = useScreen<'eventmenu.scanImportGoods'>()
  const intake = shallowRef<Intake>()
  const isReading = ref(false)
  const failure = ref<string>()
  let shortUrl = screen.params.shortUrl

  // A late answer must not close another screen, so it goes back only while this one is shown.
  const leave = async () => void (screen.isShown.value && (await screen.back()))

  async function scan(): Promise<string | undefined> {
    let hasFailed = false
    const text = await scanCode({ onFailure: () => (hasFailed = true) })
    if (text !== undefined && isShortUrlText(text)) return text
    if (text !== undefined) toastShow('请扫描正确的二维码')
    // After a scanner failure the screen stays open. A cancelled scan or a wrong code leaves it.
    if (!hasFailed) await leave()
  }

  async function start(): Promise<void> {
    failure.value = undefined
    try {
      if (!setting('scanImportRule') && !(await askForRule())) return await leave()
      // The URL is kept outside this function, so a new start after a failed read doesn't scan
      // again.
      shortUrl ??= await scan()
      if (!shortUrl) return
      isReading.value = true
      intake.value = await readOrder(shortUrl)
    } catch (error) {
      failure.value = messageOf(error)
    } finally {
      isReading.value = false
    }
  }

  onMounted(start)
  return { intake, isReading, failure, start }
}
