/*
 * Draws the poster backgrounds and the card cover as SVG, and publishes a list that tells the app
 * where each background lies. Drawings and list both come from TEMPLATES, so a new entry there
 * appears in both.
 */
import { SVG } from '../../files/raster'
import { openEndpoint } from '../../frame/area'
import { dmsDocument } from '../../frame/published'

const TEMPLATES = [
  {
    name: '新品上市',
    line: '好货天天有，扫码逛一逛',
    ground: '#d9f4f4',
    spot: '#9fe2e2',
    ink: '#124346',
  },
  {
    name: '欢迎光临',
    line: '在线订货，方便又省心',
    ground: '#b3261e',
    spot: '#cf4a35',
    ink: '#fff1cf',
  },
]

/**
 * The white square stays empty under the text that asks for a scan. It is centred: 403 plus half
 * of 330 is 568, half the width of 1136.
 */
const background = ({ name, line, ground, spot, ink }: (typeof TEMPLATES)[number]) => `
  <svg xmlns="http://www.w3.org/2000/svg" width="1136" height="1440" viewBox="0 0 1136 1440"
    font-family="sans-serif" text-anchor="middle" fill="${ink}">
    <rect width="1136" height="1440" fill="${ground}"/>
    <g fill="${spot}">
      <circle cx="40" cy="420" r="230"/><circle cx="1100" cy="900" r="260"/><circle cx="980" cy="150" r="70"/>
    </g>
    <text x="568" y="660" font-size="170" font-weight="bold">${name}</text>
    <text x="568" y="790" font-size="52">${line}</text>
    <rect x="403" y="1010" width="330" height="330" rx="24" fill="#fff"/>
    <text x="568" y="1400" font-size="34">长按识别，进店选购</text>
  </svg>`

/**
 * It is served under a path ending in .png, so the content type has to say that it is SVG.
 */
const CARD_COVER = `
  <svg xmlns="http://www.w3.org/2000/svg" width="500" height="400" viewBox="0 0 500 400">
    <rect width="500" height="400" fill="#33cbcc"/>
    <path d="M110 300l100-140 70 88 46-54 64 106z" fill="#fff"/><circle cx="350" cy="120" r="30" fill="#fff"/>
  </svg>`

/**
 * The markup is built once at loading, but each request needs a new Response, since a body can be
 * read only once.
 */
const drawing = (path: string, markup: string) =>
  openEndpoint(path, () => new Response(markup.trim(), { headers: { 'Content-Type': SVG } }))

/**
 * Counts from 1: position 0 is 1.svg.
 */
const pathOf = (position: number) => `/cdn/res/business/brd/poster/${position + 1}.svg`

/** What the maker publishes for posters and cards. */
export const templateEndpoints = [
  ...TEMPLATES.map((template, position) => drawing(pathOf(position), background(template))),
  drawing('/cdn/res/business/brd/app/shopPostPreview.png', CARD_COVER),
  ...dmsDocument('brdPhotoAlbumModal', (origin) => ({
    imgList: TEMPLATES.map(({ name, ink }, position) => ({
      name,
      showOrder: position + 1,
      backgroundUrl: origin + pathOf(position),
      shopNameColor: ink,
    })),
  })),
]
