import { ServerConfig } from '@/core/serverConfig'
import { isEanBarcode, validateGBCode } from '@/core/tools/barcodes'
import { getBarcodeInfo } from '@/good/codesApi'
import { showBarcodeInfo } from '@/good/pickers'
import { go, showAlert, toastShow } from '@/platform'
import { isPdaDevice } from '@/plugins/deviceFacts'
import type { OrderLine } from '../rules/types'

declare module '@/core/serverConfig' {
  interface CompanyConfigData {
    /** Set: codes that no goods carry are NOT looked up in the public barcode base. */
    isShowBarcodeInfoImportPopup?: number | boolean
  }
  interface CommonConfig {
    /** The models of handheld terminals. */
    pdaDevice?: string[]
  }
}

const BUZZ = { hertz: 220, seconds: 0.3 }
let audio: AudioContext | undefined

function buzz(): void {
  if (typeof AudioContext === 'undefined') return
  audio ??= new AudioContext()
  const tone = audio.createOscillator()
  tone.frequency.value = BUZZ.hertz
  tone.connect(audio.destination)
  tone.start()
  tone.stop(audio.currentTime + BUZZ.seconds)
}

/** In a run of scans, the next success would take a failure off the screen before it is read. */
const FAILURE_STAYS_MS = 1500
let failedAt = 0

export function reportAdded({ name, quantity, unitName }: OrderLine): void {
  if (Date.now() - failedAt < FAILURE_STAYS_MS) return
  toastShow(`添加成功：${name} +${quantity}${unitName}`, { duration: 'short', position: 'top' })
}

/** Whoever scans looks at the goods, not at the screen. A handheld terminal waits to be read. */
export async function reportNotAdded(message: string): Promise<void> {
  buzz()
  failedAt = Date.now()
  if (isPdaDevice(ServerConfig.commonConfig.pdaDevice ?? [])) await showAlert(message)
  else toastShow(message, { position: 'center' })
}

/** Offers to create goods that the public barcode base knows. `rescan` gets a code of the new goods. */
export async function dealWithBarcodeGoodsAbsence(code: string, rescan: (code: string) => void) {
  const mayAsk = !ServerConfig.companyConfigData.isShowBarcodeInfoImportPopup
  const isPublic = mayAsk && validateGBCode(code) && isEanBarcode(code)
  const info = isPublic ? await getBarcodeInfo(code).catch(() => undefined) : undefined
  if (!info) return reportNotAdded(`找不到条码为 ${code} 的商品`)

  buzz()
  const good = await showBarcodeInfo({ info, hint: '还没有这个商品，可以从条码库导入' })
  if (!good) return
  await go('eventmenu.goodEdit', {
    good,
    onSaved: ({ skuEnable, goodsSn }) => rescan(skuEnable ? code : goodsSn),
  })
}
