/*
 * Decodes the company's text settings into a record by key, and derives from such a record number
 * formats that fall back to defaults.
 */
import type { ConfigItem } from '../serverConfig'
import { decodeConfigValue } from './configValue'

/** The company's settings by key, decoded. */
export function companySettingsOf(list: readonly ConfigItem[]): Record<string, unknown> {
  const stored: Record<string, unknown> = {}
  for (const { configKey, configValue, defaultValue } of list) {
    // An item with neither text decodes from "null" to undefined and is left out below.
    const value = decodeConfigValue(configValue ?? defaultValue ?? 'null')
    if (configKey && value !== undefined) stored[configKey] = value
  }
  return stored
}

const MOST_PLACES = 8

function placesOf(value: unknown): number {
  const isSound = typeof value === 'number' && Number.isInteger(value)
  // Zero is a valid precision and stays 0, while -1, 9, 2.5 or a text gives 2.
  return isSound && value >= 0 && value <= MOST_PLACES ? value : 2
}

export function numberFormatsOf(settings: Record<string, unknown>) {
  const { pricePrecision, quantityPrecision, currencySymbol } = settings
  return {
    pricePrecision: placesOf(pricePrecision),
    quantityPrecision: placesOf(quantityPrecision),
    currencySymbol: (typeof currencySymbol === 'string' && currencySymbol) || '¥',
  }
}
