import { encode } from 'uqr'
import { uploadPictureFile } from '@/foundation/services/pictures/upload'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { MARGIN, type Page, TYPE_SIZE, typeset } from '@/foundation/widgets/paper/typeset'
import { layOutQrCodes, ORDER_CODE } from '../layout/qrCodes'
import type { QrCodeSetting } from '../types'

/** Whole dots for each module, as a printer cannot print grey. */
function drawCode(pen: CanvasRenderingContext2D, { text, x, y, size }: Page['codes'][number]) {
  const code = encode(text, { ecc: 'L', border: 2 })
  const dots = Math.floor(size / code.size)
  const inset = (size - dots * code.size) / 2
  const [left, top] = [Math.round(x + inset), Math.round(y + inset)]
  for (const [row, modules] of code.data.entries()) {
    for (const [column, isDark] of modules.entries()) {
      if (isDark) pen.fillRect(left + column * dots, top + row * dots, dots, dots)
    }
  }
}

async function draw({ width, height, lines, codes }: Page): Promise<Blob | null> {
  // Without the paper's margins it is exactly as wide as the narrowest printer prints.
  const size = { width: width - 2 * MARGIN, height }
  const canvas = Object.assign(document.createElement('canvas'), size)
  const pen = canvas.getContext('2d')
  if (!pen) return null
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  pen.fillStyle = '#000'
  pen.translate(-MARGIN, 0)
  for (const code of codes) drawCode(pen, code)
  for (const { text, x, y, scale } of lines) {
    pen.font = `${TYPE_SIZE * scale}px monospace`
    Array.from(text).forEach((character, index) => pen.fillText(character, x[index] ?? 0, y))
  }
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', 1))
}

/**
 * The address of one picture of several codes, for printers that cannot set them side by side. The
 * order's own code differs from order to order, so no picture can hold it. Without a picture the
 * codes still print, so this never fails.
 */
export async function makeQrPicture(setting: QrCodeSetting): Promise<string | null> {
  if (!setting.enable || setting.text.length < 2 || setting.text.includes(ORDER_CODE)) return null
  try {
    const picture = await draw(typeset(layOutQrCodes(setting)))
    if (!picture) return null
    const { url } = await uploadPictureFile(picture, 'qrcodes.jpg', 'printQrcode')
    // The printer fetches it, and knows nothing of the app's own address.
    return new URL(url, ServerConfig.imgServer).href
  } catch {
    return null
  }
}
