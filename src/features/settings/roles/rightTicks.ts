import type { RightNode } from './types'

/** Under the transfer order, the second sub-right may stand without the first. */
export const TRANSFER_ORDER_ID = 209

/** Whoever may not see the system parameters may not change them. */
export const SYSTEM_PARAMETER = { pid: 900, viewId: 901, editId: 902 }

/** Depth first, each node before its children. */
export const idsIn = (nodes: RightNode[]): number[] =>
  nodes.flatMap(({ id, children }) => [id, ...idsIn(children)])

/** The ticks after a tap on a box. `ancestors` are the node's group and, for a sub-right, its right. */
export function toggled(
  before: ReadonlySet<number>,
  node: RightNode,
  ancestors: RightNode[],
): Set<number> {
  const ticks = new Set(before)
  const untick = (gone: RightNode) => idsIn([gone]).forEach((id) => ticks.delete(id))
  if (ticks.has(node.id)) untick(node)
  else for (const id of [...ancestors.map((above) => above.id), ...idsIn([node])]) ticks.add(id)

  const right = ancestors[1]
  const [first, second] = right?.children ?? []
  if (!first || !second || right?.id === TRANSFER_ORDER_ID) return ticks
  if (node.id === SYSTEM_PARAMETER.viewId && !ticks.has(node.id)) untick(second)
  if (ticks.has(second.id)) ticks.add(first.id)
  return ticks
}

/**
 * The ticks that a role gets when this user's are `laid` over those that a colleague has `stored`
 * meanwhile. As with a tap, what she ticked brings what is above it, and what she unticked takes along
 * what is below.
 */
export function wholeRights(
  tree: RightNode[],
  stored: ReadonlySet<number>,
  laid: ReadonlySet<number>,
): Set<number> {
  const ticks = new Set<number>()
  function visit({ id, children }: RightNode, above: number[]) {
    const path = [...above, id]
    if (laid.has(id)) (stored.has(id) ? [id] : path).forEach((ticked) => ticks.add(ticked))
    else if (stored.has(id)) return
    children.forEach((child) => visit(child, path))
  }
  tree.forEach((group) => visit(group, []))
  return ticks
}

/** A group without a ticked right is not partly ticked, whatever its sub-rights are. */
export const isPartlyTicked = (ticks: ReadonlySet<number>, { children }: RightNode) =>
  children.some(({ id }) => ticks.has(id)) && idsIn(children).some((id) => !ticks.has(id))
