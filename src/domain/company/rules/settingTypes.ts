import { encodeConfigValue, isSwitchedOn } from '@/foundation/core/commonDataInterface/configValue'
import { isRecord } from '@/foundation/core/keyValueStore'

/** How one setting is read from what the back end keeps, and written back as its text. */
export interface SettingType<Value> {
  read(stored: unknown): Value
  write(value: Value): string
}

const isUnset = (stored: unknown) => stored === undefined || stored === null || stored === ''

/** A switch. Some are stored as 2 when off, and some are on until the company says otherwise. */
export function toggle({ off = 0, usual = false } = {}): SettingType<boolean> {
  return {
    read: (stored) =>
      isUnset(stored) ? usual : usual ? Number(stored) !== off : isSwitchedOn(stored),
    write: (isOn) => String(isOn ? 1 : off),
  }
}

export function figure(): SettingType<number | undefined>
export function figure(usual: number): SettingType<number>
export function figure(usual?: number): SettingType<number | undefined> {
  return {
    read: (stored) =>
      isUnset(stored) || !Number.isFinite(Number(stored)) ? usual : Number(stored),
    write: (value) => String(value ?? ''),
  }
}

export function text(usual = ''): SettingType<string> {
  return { read: (stored) => (isUnset(stored) ? usual : String(stored)), write: String }
}

/** The first is the usual one, and stands in for a value that this version does not know. */
export function oneOf<const Value extends string>(
  ...values: [Value, ...Value[]]
): SettingType<Value> {
  return { read: (stored) => values.find((value) => value === stored) ?? values[0], write: String }
}

/** Several values under one key. Members that are not stored take the usual ones. */
export function record<Value extends object>(usual: Value): SettingType<Value> {
  return {
    read: (stored) => ({ ...usual, ...(isRecord(stored) ? stored : {}) }),
    write: encodeConfigValue,
  }
}
