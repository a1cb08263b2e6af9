/*
 * Turns the untyped reply of a recognition page into rows with a fixed set of members. readPaper
 * opens the reply and passes each goods row to readRow, which reads every member as text, code or
 * figure. A member that is neither string nor number counts as empty text before it is parsed.
 */
import { plainCode } from '@/foundation/core/codes/barcodes'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import { parseBig, toNumber } from '@/foundation/core/numbers/exact'
import { plainDigits } from '@/foundation/core/numbers/numberInput'
import { isRecord } from '@/foundation/core/keyValueStore'
import type { RecognisedRow, ReplyRow, ThirdPartyImport } from '../types'

// What a recognition page sent is outside input: any member may be missing, or of any type.

const textOf = (sent: unknown) =>
  typeof sent === 'string' || typeof sent === 'number' ? String(sent).trim() : ''

const codeOf = (sent: unknown) => plainCode(textOf(sent))

/** "约5" is no quantity: a figure that would have to be guessed is left for the user. */
const figureOf = (sent: unknown) => {
  const exact = parseBig(plainDigits(textOf(sent)))
  // Empty is kept apart from 0, which would be a figure that the paper states.
  return exact ? toNumber(exact) : ''
}

export function readRow(sent: unknown): RecognisedRow {
  // An entry that is no record still gives a row, with nothing read, so the row count stays that
  // of the reply.
  const row = isRecord(sent) ? sent : {}
  const quantity = figureOf(row.quantity)
  return {
    goodsName: textOf(row.goodsName),
    goodsSn: codeOf(row.goodsSn),
    propertyName: textOf(row.propertyName),
    barCode: codeOf(row.barCode),
    unitName: textOf(row.unitName),
    quantity: quantity === '' ? '' : setQuantityDecimal(quantity),
    price: figureOf(row.price),
    spuBarCode: codeOf(row.spuBarCode),
    supplierName: textOf(row.supplierName),
    orderRemark: textOf(row.orderRemark),
    blandName: textOf(row.blandName),
    categoryName: textOf(row.categoryName),
    specs: textOf(row.specs),
    remark: textOf(row.remark),
    originAddress: textOf(row.originAddress),
    shelfLife: textOf(row.shelfLife),
  }
}

/**
 * Keys stay as they were sent; only the values become text.
 */
const readReplyRow = (sent: unknown): ReplyRow =>
  Object.fromEntries(
    Object.entries(isRecord(sent) ? sent : {}).map(([key, text]) => [key, textOf(text)]),
  )

const listOf = (sent: unknown): unknown[] => (Array.isArray(sent) ? sent : [])

/**
 * Supplier and remark start empty here even if the reply has them at this level; only the rows
 * carry theirs.
 */
export function readPaper(sent: unknown): ThirdPartyImport {
  const paper = isRecord(sent) ? sent : {}
  return {
    replyGoodsList: listOf(paper.replyGoodsList).map(readReplyRow),
    goodsList: listOf(paper.goodsList).map(readRow),
    ruledGoodsList: [],
    bindAttrs: [],
    supplierName: '',
    orderRemark: '',
    fromPage: '',
  }
}
