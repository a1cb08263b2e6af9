import type { CustomField } from '@/foundation/core/commonDataInterface/customFields'
import { isOn } from '@/foundation/core/numbers/flags'

/** A search field, a column or a display attribute, as the app offers it to a new user. */
export interface OfferedField<Key extends string = string> {
  key: Key
  name: string
  /** What the user reads, where that is not its name. */
  label?: string
  shown: boolean
  exported?: boolean
  /** False keeps it from this user, whatever she has stored. */
  available?: boolean
  /** Its marks cannot be changed. */
  fixed?: boolean
}

/** The fields that are stored under one `type`, in their usual order. */
export interface FieldKind<Key extends string = string> {
  type: string
  fields: readonly OfferedField<Key>[]
  /** A field that the app has gained since the user saved starts switched off. */
  newFieldsOff?: boolean
}

export interface FieldSetting<Key extends string = string> extends Required<OfferedField<Key>> {
  /** The back end forbids changing the one mark or the other. */
  shownRequired: boolean
  exportRequired: boolean
  id: number | null
  optimisticLockVersion: number | null
}

function settingOf<Key extends string>(field: OfferedField<Key>, record?: CustomField) {
  const setting: FieldSetting<Key> = {
    key: field.key,
    name: field.name,
    label: record?.displayName || field.label || field.name,
    shown: record ? !!isOn(record.selectedFlag) : field.shown,
    exported: record ? !!isOn(record.exportFlag) : !!field.exported,
    available: field.available ?? true,
    fixed: !!field.fixed,
    shownRequired: !!isOn(record?.requiredFlag),
    exportRequired: !!isOn(record?.exportRequiredFlag),
    id: record?.id ?? null,
    optimisticLockVersion: record?.optimisticLockVersion ?? null,
  }
  return setting
}

/** A kind's fields as the user has arranged them. Those without a record come last. */
export function applyRecords<Key extends string>(
  kind: FieldKind<Key>,
  records: readonly CustomField[] = [],
): FieldSetting<Key>[] {
  const own = records.filter(({ type }) => type === kind.type)
  const startsOff = kind.newFieldsOff && own.length > 0
  return kind.fields
    .map((field, usualPlace) => {
      const record = own.find(({ fieldKey }) => fieldKey === field.key)
      const offered =
        startsOff && !field.fixed ? { ...field, shown: false, exported: false } : field
      const place = record ? (record.showOrder ?? 0) : Number.MAX_SAFE_INTEGER
      return { setting: settingOf(offered, record), place, usualPlace }
    })
    .sort((a, b) => a.place - b.place || a.usualPlace - b.usualPlace)
    .map(({ setting }) => setting)
}

/** For a list whose saves name no stored record: the back end finds it by type and key. */
export function recordsOf(type: string, settings: readonly FieldSetting[]): CustomField[] {
  return settings.map((setting, showOrder) => ({
    type,
    fieldKey: setting.key,
    fieldName: setting.name,
    displayName: setting.label,
    selectedFlag: Number(setting.shown),
    requiredFlag: 0,
    exportFlag: Number(setting.exported),
    exportRequiredFlag: 0,
    enableFlag: Number(setting.available),
    showOrder,
  }))
}

/** Each record names the one that it replaces, with the version that was read. */
export function versionedRecordsOf(type: string, settings: readonly FieldSetting[], cid: number) {
  return recordsOf(type, settings).map((record, place): CustomField => {
    const { id = null, optimisticLockVersion = null } = settings[place] ?? {}
    return { ...record, cid, id, optimisticLockVersion }
  })
}

export const shownFields = <Key extends string>(settings: readonly FieldSetting<Key>[]) =>
  settings.filter(({ available, shown }) => available && shown)

export const exportedFields = <Key extends string>(settings: readonly FieldSetting<Key>[]) =>
  settings.filter(({ available, exported }) => available && exported)
