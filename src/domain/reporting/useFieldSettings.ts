import { computed, shallowRef } from 'vue'
import {
  type CustomField,
  getCustomFields,
  saveCustomFields,
} from '@/foundation/core/commonDataInterface/customFields'
import { applyRecords, type FieldKind } from './rules/fieldSettings'

/** The user's stored field settings of some types. Until they are read, every field is as offered. */
export function useFieldSettings(types: string[]) {
  const records = shallowRef<CustomField[]>([])

  async function read() {
    records.value = await getCustomFields({ types }, '获取显示设置失败')
  }

  /** What was saved holds at once. A versioned save raises the versions: read before the next. */
  async function save(edited: CustomField[]) {
    const reply = await saveCustomFields(edited, '保存显示设置失败')
    const others = records.value.filter(({ type }) => !edited.some((saved) => saved.type === type))
    records.value = [...others, ...edited]
    return reply
  }

  return {
    read,
    save,
    hasRecords: computed(() => records.value.length > 0),
    /** Fresh settings each time, which the caller may edit. */
    of: <Key extends string>(kind: FieldKind<Key>) => applyRecords(kind, records.value),
  }
}
