import { isRecord } from '../keyValueStore'
import type { ConfigItem } from '../serverConfig'
import { decodeConfigValue, isSwitchedOn } from './configValue'

/** Whether the stores of a company collect their online receipts apart, and into what. */
interface StoreReceiptConfig {
  status: number
  onlineReceiptType: number
  storeReceiptList: unknown[]
}

declare module '../serverConfig' {
  interface CompanyConfigData {
    /** Goods numbers are generated. */
    goodsSngenneratorOn?: boolean
    storeIndependentReceiptConfig?: StoreReceiptConfig
  }
}

export function parseStoreSolePayTypeConfigValue(raw: unknown): StoreReceiptConfig {
  const parsed = typeof raw === 'string' ? decodeConfigValue(raw) : raw
  const stored = isRecord(parsed) ? parsed : {}
  const lists = [stored.storeReceiptList, stored.storeOnlineReceiptConfigList]
  return {
    status: Number(stored.status ?? 0),
    onlineReceiptType: Number(stored.onlineReceiptType ?? 1),
    storeReceiptList: lists.find(Array.isArray) ?? [],
  }
}

/** The company's settings by key, in the forms that screens read. */
export function companySettingsOf(list: readonly ConfigItem[]): Record<string, unknown> {
  const stored: Record<string, unknown> = {}
  for (const { configKey, configValue, defaultValue } of list) {
    const value = decodeConfigValue(configValue ?? defaultValue ?? 'null')
    if (value !== undefined) stored[configKey] = value
  }
  return {
    snlistEnable: 2,
    ...stored,
    customerPoint: true,
    goodsSngenneratorOn: isSwitchedOn(stored['goodsSngennerator.enable']),
    storeIndependentReceiptConfig: parseStoreSolePayTypeConfigValue(
      stored.storeIndependentReceiptConfig,
    ),
  }
}

const MOST_PLACES = 8

function placesOf(value: unknown): number {
  const isSound = typeof value === 'number' && Number.isInteger(value)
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
