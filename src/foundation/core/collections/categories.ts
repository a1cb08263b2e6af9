import { getObject, groupBy } from './collections'

/** A row of a flat list that forms a forest. Top-level rows have the `pid` 0. */
export interface TreeRow {
  id: number
  pid: number
}

export type CategoryNode<Row extends TreeRow> = Row & {
  /** True for every node below the top level, whether or not it has children. */
  isLeaf: boolean
  children: CategoryNode<Row>[]
}

const NO_CATEGORY = -1

/** The nodes under `parentId`, by default the top-level ones, in the order of the list. */
export function treeForCategory<Row extends TreeRow>(
  rows: readonly Row[],
  parentId = 0,
): CategoryNode<Row>[] {
  const byParent = groupBy(rows, (row) => Number(row.pid))
  const nodesUnder = (id: number): CategoryNode<Row>[] => {
    const children = byParent.get(id) ?? []
    // Each family is handed out once, so damaged parent links cannot loop.
    byParent.delete(id)
    return children.map((row) => ({
      ...row,
      isLeaf: id !== 0,
      children: nodesUnder(Number(row.id)),
    }))
  }
  return nodesUnder(parentId)
}

function idsOf(nodes: CategoryNode<TreeRow>[]): number[] {
  return nodes.flatMap((node) => [node.id, ...idsOf(node.children)])
}

/** A category and all below it, depth first, as `categoryIdsStr` takes them: "5,7,9,8". */
export function getCategoryChildIds(
  rows: readonly TreeRow[] | null | undefined,
  startId: number | string | null | undefined,
): string {
  if (!startId) return ''
  return [startId, ...idsOf(treeForCategory(rows ?? [], Number(startId)))].join(',')
}

/** The top-level ancestor, or undefined when a parent is missing from the list. */
export function getCategoryParent<Row extends TreeRow>(
  rows: readonly Row[],
  category: Row | undefined,
): Row | undefined {
  const visited = new Set<Row>()
  let row = category
  while (row && !visited.has(row)) {
    if (Number(row.pid) === 0) return row
    visited.add(row)
    row = getObject(rows, 'id', row.pid)
  }
  return undefined
}

/** The categories of a goods item; an empty list when it has none. */
export function getGoodCategoryIds(goods: {
  categoryIds?: number[] | null
  categoryId?: number | string | null
}): number[] {
  if (goods.categoryIds?.length) return goods.categoryIds
  if (goods.categoryId == null || goods.categoryId === '') return []
  return [Number(goods.categoryId)].filter((id) => id !== NO_CATEGORY)
}

/** A category that is its parent's only child stands for that parent too. */
export function widestCategory<Row extends TreeRow>(rows: readonly Row[], chosen: Row): Row {
  const parent = rows.find(({ id }) => id === chosen.pid)
  const isOnlyChild = rows.filter(({ pid }) => pid === chosen.pid).length === 1
  return parent && isOnlyChild ? widestCategory(rows, parent) : chosen
}
