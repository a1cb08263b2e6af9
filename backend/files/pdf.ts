/*
 * Builds a PDF by handing the sections to the app's layout, once the fonts for their characters
 * are registered. The library is loaded only when a PDF is asked for, and its fonts and policies
 * are set at each call, before the layout runs.
 */
import { createRequire } from 'node:module'
import { PDF_FONT, setInPages } from '@/foundation/core/export/pdfLayout'
import { filesFor, rareFont } from '@/foundation/core/export/rareCharacters'
import type { Section } from '@/foundation/core/export/types'

const fontFile = (weight: number, part = 'chinese-simplified') =>
  createRequire(import.meta.url).resolve(
    `@fontsource/noto-sans-sc/files/noto-sans-sc-${part}-${weight}-normal.woff`,
  )

/** The sections as a PDF, without pictures. The stand-in borrows the app's layout. */
export async function pdfReply(sections: Section[]): Promise<Response> {
  const { default: pdfmake } = await import('pdfmake')
  // Rare characters come in weight 400 alone, so bold text uses the same file for them.
  const rare = filesFor(sections).map((file) => {
    const path = fontFile(400, file)
    return [rareFont(file), { normal: path, bold: path }] as const
  })
  const fonts = {
    [PDF_FONT]: { normal: fontFile(400), bold: fontFile(700) },
    ...Object.fromEntries(rare),
  }
  pdfmake.setFonts(fonts)
  // Nothing is fetched by address, and from the disk only the font files registered above may be
  // read.
  pdfmake.setUrlAccessPolicy(() => false)
  pdfmake.setLocalAccessPolicy((path) =>
    Object.values(fonts).some(({ normal, bold }) => path === normal || path === bold),
  )
  const file = await (await setInPages(pdfmake, sections, new Map())).getBuffer()
  const headers = { 'Content-Type': 'application/pdf', 'Cache-Control': 'no-store' }
  return new Response(new Uint8Array(file), { headers })
}
