import type { Sent } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { ORDER_CODE } from '../layout/qrCodes'
import type { OrderQrcode, QrCodeSetting, QrcodeShop } from '../types'

export const MOST_CODES = 3
export const LONGEST_CODE = 78
const LONGEST_UNSHORTENED_LINK = 60

export interface CompanyLinks {
  album: string
  shop: string
}

export function emptySetting(): QrCodeSetting {
  return {
    text: [''],
    qrCodedescrip: [''],
    slogan: '',
    enable: false,
    imgUrl: null,
    isColumn: true,
  }
}

/** What a user starts with who has never saved a code. */
export function initializeQRCode(isSale: boolean, { album, shop }: CompanyLinks): QrCodeSetting {
  return isSale
    ? {
        ...emptySetting(),
        text: [ORDER_CODE, album, shop],
        qrCodedescrip: ['扫码入库码', '扫码查看商品', '店铺二维码'],
        enable: true,
      }
    : { ...emptySetting(), text: [shop], qrCodedescrip: ['店铺二维码'], slogan: '扫一扫关注店铺' }
}

export function withoutEmptyCodes(setting: QrCodeSetting): QrCodeSetting {
  const kept = [...setting.text.keys()].filter((index) => setting.text[index]?.trim())
  const keptOf = (texts: string[]) => kept.map((index) => texts[index]?.trim() ?? '')
  return { ...setting, text: keptOf(setting.text), qrCodedescrip: keptOf(setting.qrCodedescrip) }
}

/** A setting without codes still makes one row, which keeps it switched off. */
export function toQrcodeShops(type: number, setting: QrCodeSetting): QrcodeShop[] {
  const enable = setting.enable ? 1 : 2
  return (setting.text.length > 0 ? setting.text : ['']).map((qrcodeText, index) => ({
    imgUrl: null,
    qrcodeText,
    slogan: setting.slogan,
    enable,
    description: setting.qrCodedescrip[index] ?? '',
    isColumn: setting.isColumn ? 1 : 0,
    type,
    orderEnable: enable,
  }))
}

/** The setting that the saved codes of one order type make up. */
export function fromQrcodeShops(rows: Sent<QrcodeShop>[]): QrCodeSetting {
  const [first] = rows
  if (!first) return emptySetting()
  return {
    text: rows.map(({ qrcodeText }) => qrcodeText ?? ''),
    qrCodedescrip: rows.map(({ description }) => description ?? ''),
    slogan: first.slogan ?? '',
    enable: isOn(first.enable) ?? false,
    imgUrl: first.imgUrl ?? null,
    isColumn: isOn(first.isColumn) ?? false,
  }
}

/** The back end keeps no picture. The one that this phone made holds while it shows the same codes. */
export function withPictureOf(before: QrCodeSetting | undefined, setting: QrCodeSetting) {
  const shown = (of?: QrCodeSetting) => JSON.stringify(toOrderQrcode(of))
  const isSame = shown(before) === shown(setting)
  return { ...setting, imgUrl: (isSame && before?.imgUrl) || setting.imgUrl }
}

export function toOrderQrcode(setting?: QrCodeSetting): OrderQrcode {
  if (!setting?.enable) return {}
  return {
    isColumn: setting.isColumn ? 1 : 0,
    slogan: setting.slogan,
    codeList: setting.text.map((qrcodeText, index) => ({
      qrcodeText,
      description: setting.qrCodedescrip[index] ?? '',
    })),
  }
}

export function insertCode(setting: QrCodeSetting, at: number, text: string, caption = ''): void {
  setting.text.splice(at, 0, text)
  // A code that stands alone needs no caption to tell it from others.
  setting.qrCodedescrip.splice(at, 0, setting.text.length > 1 ? caption : '')
}

const ORDER_CAPTION = '查看销售单'

export function addOrderCode(setting: QrCodeSetting): void {
  insertCode(setting, 0, ORDER_CODE, ORDER_CAPTION)
}

/** The album's code follows the order's own and comes before all others. */
export function addAlbumCode(setting: QrCodeSetting, album: string): void {
  const hasOrderCode = setting.text[0] === ORDER_CODE
  if (hasOrderCode) setting.qrCodedescrip[0] ||= ORDER_CAPTION
  insertCode(setting, hasOrderCode ? 1 : 0, album, '扫码看商品')
}

export function removeCode(setting: QrCodeSetting, index: number): void {
  setting.text.splice(index, 1)
  setting.qrCodedescrip.splice(index, 1)
  if (setting.text.length === 1 && setting.text[0] === ORDER_CODE) setting.qrCodedescrip[0] = ''
}

/** `keptParts` name the payment and WeChat links that stop working behind a short link. */
export function needsShortLink(link: string, keptParts: readonly string[]): boolean {
  return (
    /^https?:\/\//.test(link) &&
    link.length > LONGEST_UNSHORTENED_LINK &&
    !keptParts.some((part) => link.indexOf(part) > 0)
  )
}
