import { getBytesLength, getStrByCut, parseJson } from '@/foundation/core/text/texts'
import { chosenColumnsOf } from '../layout/template'
import { printable } from '../layout/text'
import type { PrintTemplate } from '../types'
import type { SheetReceiver, SheetSender } from './types'

// An express sheet is a carrier's form in a dot-matrix printer. It is filled as a grid of columns
// 2 mm wide and rows 4 mm high. A Chinese character takes two columns.

export const SHEET_FIELDS = {
  senderName: '寄件人名称',
  senderAddress: '寄件人地址',
  senderPhone: '寄件人电话',
  receiverName: '收件人名称',
  receiverAddress: '收件人地址',
  receiverPhone: '收件人电话',
  remark: '备注',
} as const

export type SheetField = keyof typeof SHEET_FIELDS

/** Column, row and width of each field. */
export type Positions = Record<`${SheetField}${'X' | 'Y' | 'W'}`, number>

// prettier-ignore
const DEFAULT_POSITIONS: Positions = {
  senderNameX: 3, senderNameY: 5, senderNameW: 25,
  senderAddressX: 3, senderAddressY: 7, senderAddressW: 35,
  senderPhoneX: 3, senderPhoneY: 12, senderPhoneW: 12,
  receiverNameX: 53, receiverNameY: 5, receiverNameW: 25,
  receiverAddressX: 53, receiverAddressY: 7, receiverAddressW: 35,
  receiverPhoneX: 53, receiverPhoneY: 12, receiverPhoneW: 12,
  remarkX: 2, remarkY: 14, remarkW: 18,
}

/** The type of sheet that is filled at the user's own positions. */
export const OWN_POSITIONS = 'DIY'
export const USUAL_SHEET = 'ZTO'
export const LARGEST_POSITION = 999

const ROWS = 25
const DATE_WIDTH = 10

export interface SheetSettings {
  printType: string
  sender: SheetSender
  positions: Positions
  checkColumns: string[]
  printTimes: number
}

const membersOf = (json?: string) => new Map(Object.entries(parseJson(json) ?? {}))

function senderOf(json?: string): SheetSender {
  const texts = [...membersOf(json)].filter(([, value]) => /string|number/.test(typeof value))
  return Object.fromEntries(texts.map(([key, value]) => [key, String(value)]))
}

function positionsOf(json?: string): Positions {
  const stored = membersOf(json)
  const usable = Object.keys(DEFAULT_POSITIONS)
    .map((key) => [key, parseInt(String(stored.get(key)))] as const)
    .filter(([, value]) => value >= 0 && value <= LARGEST_POSITION)
  return { ...DEFAULT_POSITIONS, ...Object.fromEntries(usable) }
}

/** The template of a sheet keeps the sender in its header and the positions in its footer. */
export function sheetSettingsOf(template: PrintTemplate | undefined): SheetSettings {
  return {
    printType: template?.printType || USUAL_SHEET,
    sender: senderOf(template?.headerText),
    positions: positionsOf(template?.footerText),
    checkColumns: template ? chosenColumnsOf(template) : [],
    printTimes: template?.printTimes || 1,
  }
}

interface Piece {
  x: number
  y: number
  w: number
  text: string
}

const inReadingOrder = (a: Piece, b: Piece) => a.y - b.y || a.x - b.x

/** What does not fit runs on below its field, as far as the next field's row. */
function runOn(field: Piece, limit: number): Piece[] {
  const text = getStrByCut(field.text, field.w, true)
  const rest = { ...field, y: field.y + 1, text: field.text.slice(text.length) }
  return [{ ...field, text }, ...(rest.text && rest.y < limit ? runOn(rest, limit) : [])]
}

function write(fields: Piece[]): string {
  const rows = fields.map(({ y }) => y).sort((a, b) => a - b)
  const pieces = fields.flatMap((field) => runOn(field, rows.find((y) => y > field.y) ?? ROWS))
  const lines: string[] = []
  for (const { x, y, text } of pieces.sort(inReadingOrder)) {
    const line = lines[y] ?? ''
    lines[y] = line + ' '.repeat(Math.max(0, x - getBytesLength(line))) + text
  }
  return Array.from(lines, (line = '') => line).join('\n')
}

/** The text of one sheet. */
export function getLogisticsPrintData(
  { printType, sender: usualSender, positions, checkColumns }: SheetSettings,
  receiver: SheetReceiver,
  date: string,
): string {
  const sender = receiver.sender ?? usualSender
  const at = printType === OWN_POSITIONS ? positions : DEFAULT_POSITIONS
  const field = (key: SheetField, text = ''): Piece => ({
    x: at[`${key}X`],
    y: at[`${key}Y`],
    w: at[`${key}W`],
    text: printable(text.replace(/[\r\n]/g, '')),
  })
  const fields = [
    field('senderName', sender.name),
    field('senderAddress', sender.address),
    field('senderPhone', sender.phone),
    field('receiverName', receiver.name),
    field('receiverAddress', receiver.address),
    field('receiverPhone', receiver.phone),
  ]
  if (checkColumns.includes('remark')) fields.push(field('remark', receiver.remark))
  if (checkColumns.includes('date')) {
    // Beside the remark: on a row below it, the date would cut the remark short.
    const x = Math.max(at.receiverNameX, at.remarkX + at.remarkW + 1)
    fields.push({ x, y: at.remarkY, w: DATE_WIDTH, text: date })
  }
  return write(fields)
}
