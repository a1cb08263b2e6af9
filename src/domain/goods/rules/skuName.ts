import type { SkuSpecValue } from '../types'

/** The spec values in a SKU's `skuProperty`; none for goods without specs. */
export function parseSkuProperty(skuProperty?: string | null): SkuSpecValue[] {
  if (!skuProperty) return []
  try {
    const values: unknown = JSON.parse(skuProperty)
    return Array.isArray(values) ? values : []
  } catch {
    return []
  }
}

/** "红色/M" */
export function specText(values: SkuSpecValue[]): string {
  return values.map((value) => value.vname).join('/')
}
