import { matchesKeyword } from './option'

export interface TreeNode<Node> {
  id: number | string
  name: string
  children?: readonly Node[] | null
}

interface TreeRow<Node> {
  node: Node
  depth: number
  hasChildren: boolean
  isFolded: boolean
}

/** The rows of a tree from top to bottom. A search shows what matches, below its ancestors. */
export function treeRows<Node extends TreeNode<Node>>(
  nodes: readonly Node[],
  folded: ReadonlySet<Node['id']>,
  keyword = '',
  depth = 0,
): TreeRow<Node>[] {
  return nodes.flatMap((node) => {
    const isFolded = !keyword && folded.has(node.id)
    const children = node.children ?? []
    const below = isFolded ? [] : treeRows(children, folded, keyword, depth + 1)
    if (below.length === 0 && !matchesKeyword(keyword, node.name)) return []
    return [{ node, depth, isFolded, hasChildren: children.length > 0 }, ...below]
  })
}
