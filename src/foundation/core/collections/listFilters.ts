import { getObject, uniqueArray } from './collections'
import { stableSort } from './sorting'

type List<Item> = readonly Item[] | null | undefined

interface Named {
  name?: string
}

/** The text of the choice that has this value, or the empty text. */
export function typeFormat(value: unknown, choices: List<{ val: unknown; text: string }>): string {
  return value == null ? '' : (getObject(choices, 'val', value)?.text ?? '')
}

interface TreeNode {
  id: number
  children?: readonly TreeNode[]
}

function holds(node: TreeNode, id: number): boolean {
  return node.id === id || !!node.children?.some((child) => holds(child, id))
}

/** The top-level nodes that are, or hold, the category. All of them when none is named. */
export function categoryTreeFilterById<Node extends TreeNode>(
  tree: readonly Node[],
  id?: number | '' | null,
): Node[] {
  return tree.filter((node) => id == null || id === '' || holds(node, id))
}

/** The specs whose name holds the text, whatever its letter case. */
function filterSpecListByName<Spec extends Named>(specs: List<Spec>, text = ''): Spec[] {
  const wanted = text.toLowerCase()
  return (specs ?? []).filter((spec) => (spec.name ?? '').toLowerCase().includes(wanted))
}

/** The groups with a value whose name holds the text, each with just those values. */
export function filterSpecValueByName<Group extends { specs?: Named[] }>(
  groups: List<Group>,
  text = '',
): Group[] {
  if (!text) return [...(groups ?? [])]
  return (groups ?? [])
    .map((group) => ({ ...group, specs: filterSpecListByName(group.specs, text) }))
    .filter((group) => group.specs.length > 0)
}

let specOrder: Intl.Collator | undefined

/** The SKUs with one of the wanted values, in the order of their last spec value: 2 before 10. */
export function mulSpecListFilter<
  Sku extends { propertyValueName?: string[] },
  Key extends keyof Sku,
>(skus: List<Sku>, key: Key, wanted: readonly Sku[Key][]): Sku[] {
  const { compare } = (specOrder ??= new Intl.Collator('zh-Hans-CN', { numeric: true }))
  const lastValue = (sku: Sku) => sku.propertyValueName?.slice(-1)[0] ?? ''
  const chosen = (skus ?? []).filter((sku) => wanted.includes(sku[key]))
  return stableSort(chosen, (a, b) => compare(lastValue(a), lastValue(b)))
}

/** The first line of each goods number. */
export function multilineGoodsFilter<Line extends { goodsSn?: string }>(lines: List<Line>): Line[] {
  return uniqueArray(lines, 'goodsSn')
}
