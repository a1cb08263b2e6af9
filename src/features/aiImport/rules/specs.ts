import { parseSkuProperty, specText } from '@/domain/goods/rules/skuName'
import { combineArrays, uniqueArray } from '@/foundation/core/collections/collections'
import type {
  CompanyLists,
  ImportItem,
  ImportRow,
  ImportSpec,
  ImportSpecValue,
  SkuSpecValue,
  SpecCandidates,
  SpecCombination,
} from '../types'

// Spec values are positional: the first value of a row belongs to the goods item's first spec.

export const specKeyOf = (specs: readonly SkuSpecValue[]) =>
  specs.map(({ pid, vid }) => `${pid}-${vid}`).join('-')

/** One text for all orders of the same values. */
export const sortedSpecs = (propertyName: string) => propertyName.split('/').sort().join('/')

export const namesSameSpecs = (a: string, b: string) => sortedSpecs(a) === sortedSpecs(b)

export const toCombination = (specs: SkuSpecValue[]): SpecCombination => ({
  key: specKeyOf(specs),
  skuProperty: JSON.stringify(specs),
  skuPropertyName: specText(specs),
})

export const toSpecValue = ({ pid, pname, vid, vname }: SkuSpecValue): ImportSpecValue => ({
  id: vid,
  name: vname,
  pid,
  pname,
})

export const specValuesOf = (specified: readonly Pick<SpecCombination, 'skuProperty'>[]) =>
  specified.flatMap(({ skuProperty }) => parseSkuProperty(skuProperty).map(toSpecValue))

/** Every way to take one value of each spec, the first spec varying slowest. */
export function getPropertyKeyArr(
  specs: readonly ImportSpec[],
  values: readonly ImportSpecValue[],
): SpecCombination[] {
  if (specs.length === 0 || values.length === 0) return []
  const valuesOf = ({ id: pid, name: pname }: ImportSpec) =>
    values
      .filter((value) => value.pid === pid)
      .map((value): SkuSpecValue => ({ pid, pname, vid: value.id, vname: value.name }))
  return combineArrays(...specs.map(valuesOf)).map(toCombination)
}

/** Whether a row's specs are those of its goods item, each in its place. */
export function checkProperty(
  specs: readonly ImportSpec[],
  skuProperty: string,
  propertyName: string,
): boolean {
  if (specs.length === 0 || !skuProperty || !propertyName) return false
  const own = parseSkuProperty(skuProperty)
  return (
    own.length === specs.length &&
    propertyName.split('/').length === specs.length &&
    own.every(({ pid, vid }, place) => pid === specs[place]?.id && vid != null)
  )
}

type SpecReading = Pick<ImportRow, 'skuProperty' | 'propertyKey' | 'skuEnable' | 'hasPropertyArr'>

/**
 * The row's specs as far as their names say which. A name that several specs have waits. Goods have
 * one value of each spec: what "black/white" means is for the user to say.
 */
export function recogniseSpecs(propertyName: string, lists: CompanyLists): SpecReading {
  const names = propertyName ? propertyName.split('/') : []
  const found: SkuSpecValue[] = []
  const waiting: SpecCandidates[] = []
  for (const [index, name] of names.entries()) {
    const arr = lists.specValues.filter((value) => value.name === name)
    const spec = lists.specs.find(({ id }) => id === arr[0]?.propertyId)
    if (arr.length > 1) waiting.push({ index, arr })
    else if (arr[0] && spec)
      found.push({ pid: spec.id, pname: spec.name, vid: arr[0].id, vname: name })
  }
  const own = found.filter(({ pid }) => found.filter((one) => one.pid === pid).length === 1)
  return {
    skuProperty: own.length > 0 ? JSON.stringify(own) : '',
    propertyKey: specKeyOf(own),
    skuEnable: own.length > 0 && own.length === names.length ? 1 : 0,
    hasPropertyArr: waiting,
  }
}

/** The specs of the first row that names all of its own; its other rows are read by them. */
export function specsOfRows(rows: readonly ImportRow[]) {
  const full = rows.filter(({ skuEnable }) => skuEnable)
  const [first] = full.map(({ skuProperty }) => parseSkuProperty(skuProperty))
  const skuPropertyGroup = (first ?? []).map(({ pid, pname }) => ({ id: pid, name: pname }))
  const fitting = full.filter(({ skuProperty, propertyName }) =>
    checkProperty(skuPropertyGroup, skuProperty, propertyName),
  )
  return { skuPropertyGroup, skuPropertyValue: addValues([], specValuesOf(fitting)) }
}

export const addValues = (known: readonly ImportSpecValue[], more: readonly ImportSpecValue[]) =>
  uniqueArray([...known, ...more], ({ pid, id }) => `${pid}-${id}`)

/** The value goes where its name stood, so that the row still fits its goods item. */
function settled(row: ImportRow, specs: readonly ImportSpec[]): ImportRow {
  const own = parseSkuProperty(row.skuProperty)
  const waiting: SpecCandidates[] = []
  for (const candidates of row.hasPropertyArr) {
    const spec = specs[candidates.index]
    const value = candidates.arr.find(({ propertyId }) => propertyId === spec?.id)
    if (!spec || !value) waiting.push(candidates)
    else
      own.splice(candidates.index, 0, {
        pid: spec.id,
        pname: spec.name,
        vid: value.id,
        vname: value.name,
      })
  }
  const skuProperty = own.length > 0 ? JSON.stringify(own) : ''
  return {
    ...row,
    skuProperty,
    propertyKey: specKeyOf(own),
    skuEnable: checkProperty(specs, skuProperty, row.propertyName) ? 1 : 0,
    hasPropertyArr: waiting,
  }
}

/** Reads the names that several specs have by the specs that the goods item turned out to have. */
export function settleSpecs(item: ImportItem): ImportItem {
  const specs = item.skuPropertyGroup
  if (!item.skuEnable || specs.length === 0) return item
  const goodsList = item.goodsList.map((row) =>
    row.hasPropertyArr.length > 0 ? settled(row, specs) : row,
  )
  const fitting = goodsList.filter((row) => checkProperty(specs, row.skuProperty, row.propertyName))
  const skuPropertyValue = addValues(item.skuPropertyValue, specValuesOf(fitting))
  const propertyKeyArr = getPropertyKeyArr(specs, skuPropertyValue)
  return { ...item, goodsList, skuPropertyValue, propertyKeyArr }
}
