import regularFont from '@fontsource/noto-sans-sc/files/noto-sans-sc-chinese-simplified-400-normal.woff?url'
import boldFont from '@fontsource/noto-sans-sc/files/noto-sans-sc-chinese-simplified-700-normal.woff?url'
import pdfmake from 'pdfmake'
import { isDropped, RequestError, sendRequest } from '../http'
import { readAsDataUrl } from './loadPictures'
import { PDF_FONT, setInPages } from './pdfLayout'
import { filesFor, rareFont } from './rareCharacters'
import type { Pictures, Section } from './types'

// Import this module on demand: it brings the PDF writer along.

const FONT_FILES = { normal: regularFont, bold: boldFont }
const FONT_TIMEOUT = 120_000

/** The further files of the font, by their addresses. */
const RARE_FILES = import.meta.glob<string>(
  '/node_modules/@fontsource/noto-sans-sc/files/noto-sans-sc-{[2-9]?,10?,119}-400-normal.woff',
  { query: '?url&no-inline', import: 'default', eager: true },
)

const rareFileOf = (file: string): [name: string, address: string] => [
  rareFont(file),
  RARE_FILES[`/node_modules/@fontsource/noto-sans-sc/files/noto-sans-sc-${file}-400-normal.woff`] ??
    '',
]

const fetchedFonts = new Set<string>()

async function fetchFont([name, address]: [string, string]): Promise<void> {
  if (fetchedFonts.has(name)) return
  const request = { method: 'GET', address, responseType: 'blob', timeout: FONT_TIMEOUT } as const
  const file = await sendRequest<Blob>(request)
  // What a hotel's Wi-Fi sends in its place must not be kept for the rest of the day.
  if ((await file.slice(0, 4).text()) !== 'wOFF') throw new RequestError('badReply')
  const dataUrl = await readAsDataUrl(file)
  pdfmake.addVirtualFileSystem({ [name]: dataUrl.slice(dataUrl.indexOf(',') + 1) })
  fetchedFonts.add(name)
}

/** Fetches the fonts for these texts that this run of the app has not fetched yet. */
export async function setCustomFonts(sections: Section[]): Promise<void> {
  const rare = filesFor(sections).map(rareFileOf)
  try {
    await Promise.all([...Object.entries(FONT_FILES), ...rare].map(fetchFont))
  } catch (error) {
    if (isDropped(error)) throw error
    throw new RequestError('noReply', { message: '字体加载失败，请重试' })
  }
  pdfmake.setFonts({
    [PDF_FONT]: { normal: 'normal', bold: 'bold' },
    ...Object.fromEntries(rare.map(([name]) => [name, { normal: name, bold: name }])),
  })
}

/** The file holds only those characters of the fonts that it shows. */
export async function writePdf(sections: Section[], pictures: Pictures): Promise<Blob> {
  return (await setInPages(pdfmake, sections, pictures)).getBlob()
}
