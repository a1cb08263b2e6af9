import type { CategoryNode } from '@/foundation/core/collections/categories'
import type { Category } from '@/domain/goods/types'
import { NO_CATEGORY, type Shelf } from '../goodsPicker/listChoices'

type Node = CategoryNode<Category>

/** Opens a branch down to its third level. */
function unfold(node: Node, folded: Set<number>, level = 1): void {
  if (level < 3) folded.delete(node.id)
  else folded.add(node.id)
  for (const child of node.children) unfold(child, folded, level + 1)
}

/** Opens the branch that the user is in. Others stay as she left them. */
export function prepareFolding(tree: readonly Node[], shelf: Shelf, folded: Set<number>): void {
  for (const node of tree) {
    if (shelf === NO_CATEGORY) folded.add(node.id)
    else if (typeof shelf !== 'number' || shelf === node.id) unfold(node, folded)
  }
}
