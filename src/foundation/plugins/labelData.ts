/** Labels are drawn with this many pixels to a millimetre, and then scaled as a whole. */
export const LEVEL = 4

/** In pixels, before it is turned about its centre. */
export interface MarkBox {
  left: number
  top: number
  width: number
  height: number
  angle: number
}

export type BarCodeType = 'EAN13' | '128'

export type LabelMark = MarkBox &
  (
    | { kind: 'text'; text: string; fontSize: number; lineHeight: number; anchor: TextAnchor }
    | { kind: 'image'; src: string }
    | { kind: 'qrcode'; text: string }
    | { kind: 'barcode'; text: string; type: BarCodeType; isReadable: boolean }
  )

export type TextAnchor = 'start' | 'middle' | 'end'

/** A label with everything in its place, a later mark on top. Its size is in pixels too. */
export interface PlacedLabel {
  width: number
  height: number
  marks: LabelMark[]
}

/** The printer lays a goods item's QR-code label out itself: a title, two lines and the link. */
export interface QrCodeLabel {
  title?: string
  str1?: string
  str2?: string
  goodsUrl: string
}

export interface QrCodeLabelSetting {
  /** "normal" is 40 by 50 mm; with "diy" `width` and `height` tell the size. */
  qrCodeType: 'normal' | 'diy'
  gap?: number
  times?: number
  footer?: string
  width?: number
  height?: number
}
