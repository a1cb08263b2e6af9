/** What a printer is handed. It prints the elements from top to bottom. */
export type PrintElement = (TextElement | QrCodesElement | QrPictureElement) & {
  /** On the first element only, for a make that needs commands of its own. */
  printerBrand?: string
}

export interface TextElement {
  type: 0
  /** Whole lines, each ending with a line feed. */
  text: string
  /** 1 is normal, 102 larger, 2 and 202 the largest. */
  size: number
  bold: boolean
  /** 0 left aligned, 1 centred. */
  format: 0 | 1
  line: 0
  underline: boolean
}

interface QrCodes {
  text: string[]
  /** The caption of each code. */
  qrCodedescrip: string[]
  num: number
  slogan: string
  /** One under the other rather than side by side. */
  isColumn: boolean
}

export interface QrCodesElement extends QrCodes {
  type: 2
  format: 1
  line: 0
}

export interface QrPictureElement extends QrCodes {
  type: 4
  imgUrl: string
}

/** Printer commands that the cloud built. The printer is handed the whole reply. */
export interface PrintInstructions {
  statusCode?: number | null
  content?: string | null
  object?: {
    cmdContent?: string | null
    printCopy?: number | null
    /** "RT58", "RT80", "RT110" for rolls; "DM93", "DM140", "DM280" for dot-matrix sheets. */
    paper?: string | null
  } | null
  printerBrand?: string | null
}

/** A carrier's form as a grid of text, or a waybill as commands. */
export type ExpressSheet = { content: string } | { CPCL: string }

/** A grid of text as the elements that would print it. */
export const sheetElements = ({ content: text }: { content: string }): PrintElement[] => [
  { type: 0, text, size: 1, bold: false, format: 0, line: 0, underline: false },
]
