/*
 * Holds the small helpers with which the stock queries show quantities and business types, scan a
 * code and open a movement's document.
 */
import { openDocument } from '@/domain/documents/kinds'
import { cut } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { BUSINESS_ITEMS, type Movement } from './types'

/**
 * Only undefined becomes a dash. A quantity of 0 is known and is shown as a number.
 */
export const quantityText = (number: number | undefined, unit = '') =>
  number === undefined ? '—' : `${cut(number, ServerConfig.quantityPrecision)}${unit}`

/** What comes in has a plus. */
export const withSign = (text: string, number = 0) => (number > 0 ? `+${text}` : text)

export const BUSINESS_OPTIONS = Object.values(BUSINESS_ITEMS)

/**
 * Called without arguments, so whatever a field passes to its scan handler does not reach
 * scanCode.
 */
export const scanWords = () => scanCode()

export const openMovement = ({ ordersSn }: Movement) =>
  ordersSn ? openDocument(ordersSn) : showAlert('无相关单据')
