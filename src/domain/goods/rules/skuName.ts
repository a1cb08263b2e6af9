import { isRecord } from '@/foundation/core/keyValueStore'
import type { SkuSpecValue } from '../types'

/** Ids in a text have not been given their one form. */
const toSkuSpecValue = ({ pid, pname, vid, vname }: Record<string, unknown>): SkuSpecValue => ({
  pid: Number(pid ?? 0),
  pname: String(pname ?? ''),
  vid: Number(vid ?? 0),
  vname: String(vname ?? ''),
})

/** The spec values in a SKU's `skuProperty`; none for goods without specs. */
export function parseSkuProperty(skuProperty?: string | null): SkuSpecValue[] {
  if (!skuProperty) return []
  try {
    const values: unknown = JSON.parse(skuProperty)
    return Array.isArray(values) ? values.filter(isRecord).map(toSkuSpecValue) : []
  } catch {
    return []
  }
}

/** "红色/M" */
export function specText(values: SkuSpecValue[]): string {
  return values.map((value) => value.vname).join('/')
}
