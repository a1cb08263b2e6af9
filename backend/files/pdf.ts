import { createRequire } from 'node:module'
import { PDF_FONT, setInPages } from '@/foundation/core/export/pdfLayout'
import type { Section } from '@/foundation/core/export/types'

const fontFile = (weight: number) =>
  createRequire(import.meta.url).resolve(
    `@fontsource/noto-sans-sc/files/noto-sans-sc-chinese-simplified-${weight}-normal.woff`,
  )

/** The sections as a PDF, without pictures. The stand-in borrows the app's layout. */
export async function pdfReply(sections: Section[]): Promise<Response> {
  const { default: pdfmake } = await import('pdfmake')
  const fonts = { normal: fontFile(400), bold: fontFile(700) }
  pdfmake.setFonts({ [PDF_FONT]: fonts })
  pdfmake.setUrlAccessPolicy(() => false)
  pdfmake.setLocalAccessPolicy((path) => Object.values(fonts).includes(path))
  const file = await (await setInPages(pdfmake, sections, new Map())).getBuffer()
  const headers = { 'Content-Type': 'application/pdf', 'Cache-Control': 'no-store' }
  return new Response(new Uint8Array(file), { headers })
}
