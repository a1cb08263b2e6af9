/*
 * Draws labels to scale and lays them on the paper tray. A QR code label is first composed of
 * marks, with the texts on top, the code in the space left and the footer below, and then takes
 * the same path as any other label.
 */
import { h } from 'vue'
import { getStrByCut } from '@/foundation/core/text/texts'
import {
  type LabelMark,
  LEVEL,
  type PlacedLabel,
  type QrCodeLabel,
  type QrCodeLabelSetting,
} from '@/foundation/plugins/labelData'
import LabelPaper from '@/foundation/widgets/paper/LabelPaper.vue'
import { addPaper } from './tray'

const WIDEST = 340

export function addLabel(label: PlacedLabel, copies = 1): void {
  // A label 100 wide is doubled, the most allowed; one 400 wide shrinks by 0.85 to 340.
  const scale = Math.min(2, WIDEST / label.width)
  addPaper(() => h('article', h(LabelPaper, { label, scale })), copies)
}

export function addQrCodeLabel(setting: QrCodeLabelSetting, code: QrCodeLabel, copies: number) {
  // Only the `diy` type brings its own size. Others, or a side left undefined, fall back to 40 x
  // 50.
  const size = setting.qrCodeType === 'diy' ? setting : {}
  const { width = 40, height = 50 }: Partial<QrCodeLabelSetting> = size
  const label = { width: width * LEVEL, height: height * LEVEL }
  const line = (text: string, top: number): LabelMark => ({
    kind: 'text',
    text: getStrByCut(text, label.width / 6 - 4),
    anchor: 'middle',
    left: 0,
    top,
    width: label.width,
    height: 16,
    angle: 0,
    fontSize: 12,
    lineHeight: 16,
  })
  // Missing and empty texts drop out, so the lines below move up and the code gains their room.
  const texts = [code.title, code.str1, code.str2].flatMap((text) => text || [])
  const top = 6 + texts.length * 16
  // The largest square that leaves 4 on each side and 22 at the bottom for the footer. Two texts
  // put `top` at 38, so a label of 160 x 200 gets the smaller of 152 and 140.
  const edge = Math.min(label.width - 8, label.height - top - 22)
  const marks: LabelMark[] = [
    ...texts.map((text, index) => line(text, 6 + index * 16)),
    {
      kind: 'qrcode',
      text: code.goodsUrl,
      left: (label.width - edge) / 2,
      top,
      width: edge,
      height: edge,
      angle: 0,
    },
    line(setting.footer ?? '', label.height - 22),
  ]
  addLabel({ ...label, marks }, copies)
}
