/*
 * Turns the stored receipt setting, either JSON text or an already decoded object, into a complete
 * config, and pairs that reader with the shared encoder as a setting type.
 */
import {
  decodeConfigValue,
  encodeConfigValue,
} from '@/foundation/core/commonDataInterface/configValue'
import { isRecord } from '@/foundation/core/keyValueStore'
import type { SettingType } from './settingTypes'

/** Whether the stores of a company collect their online receipts apart, and into what. */
interface StoreReceiptConfig {
  status: number
  onlineReceiptType: number
  storeReceiptList: unknown[]
}

export function parseStoreSolePayTypeConfigValue(raw: unknown): StoreReceiptConfig {
  const parsed = typeof raw === 'string' ? decodeConfigValue(raw) : raw
  const stored = isRecord(parsed) ? parsed : {}
  // The order decides: the first member that is an array wins, even an empty one, and with no
  // array the list is empty.
  const lists = [stored.storeReceiptList, stored.storeOnlineReceiptConfigList]
  return {
    status: Number(stored.status ?? 0),
    onlineReceiptType: Number(stored.onlineReceiptType ?? 1),
    storeReceiptList: lists.find(Array.isArray) ?? [],
  }
}

export const storeReceipts: SettingType<StoreReceiptConfig> = {
  read: parseStoreSolePayTypeConfigValue,
  write: encodeConfigValue,
}
