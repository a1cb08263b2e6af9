import { parseSkuProperty, specText } from '@/domain/goods/rules/skuName'
import type { SkuSpecValue } from '@/domain/goods/types'
import type { GoodsFacts } from './types'

type Sku = Pick<GoodsFacts, 'skuProperty'>

interface SpecGroup {
  id: number
  name: string
  propertyValueList: { id: number; name: string }[]
}

interface SpecSku<Goods> {
  goods: Goods
  /** One for each group, in the order of the groups. */
  values: SkuSpecValue[]
}

const specValuesOf = ({ skuProperty }: Sku) =>
  parseSkuProperty(skuProperty).sort((a, b) => a.pid - b.pid)

/** The SKUs of one goods item, and the spec values that they use. */
export function buildSpecTree<Goods extends Sku>(goodsList: readonly Goods[]) {
  const skus = goodsList.map((goods): SpecSku<Goods> => ({ goods, values: specValuesOf(goods) }))
  const groups = new Map<number, SpecGroup>()
  for (const { pid, pname, vid, vname } of skus.flatMap((sku) => sku.values)) {
    const group = groups.get(pid) ?? { id: pid, name: pname, propertyValueList: [] }
    groups.set(pid, group)
    if (!group.propertyValueList.some((value) => value.id === vid)) {
      group.propertyValueList.push({ id: vid, name: vname })
    }
  }
  return { skus, spuPropertyList: [...groups.values()].sort((a, b) => a.id - b.id) }
}

/** The SKUs that have all of these spec values. */
export function skusWith<Goods>(skus: readonly SpecSku<Goods>[], valueIds: readonly number[]) {
  return skus.filter(({ values }) => valueIds.every((id) => values.some(({ vid }) => vid === id)))
}

type NamedSku = Sku & Pick<GoodsFacts, 'name'>

/** A SKU is named after its goods item, with its spec values at the end: the cloud may name the item alone. */
export function skuNameOf({ name, skuProperty }: NamedSku): string {
  const values = specValuesOf({ skuProperty })
  const isNamed = values.every(({ vname }) => name.includes(vname))
  return isNamed ? name : `${name} ${specText(values)}`
}

export function spuNameOf(sku: NamedSku): string {
  const ending = ` ${specText(specValuesOf(sku))}`
  return sku.name.endsWith(ending) ? sku.name.slice(0, -ending.length) : sku.name
}
