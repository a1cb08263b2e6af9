/** Text messages stand beside the discounts that they announce, or else at the end. */
export function inMenuOrder<Entry extends { name?: string | null }>(entries: readonly Entry[]) {
  const messages = entries.filter(({ name }) => name === 'SMSERVICE')
  const others = entries.filter(({ name }) => name !== 'SMSERVICE')
  const discounts = others.findIndex(({ name }) => name === 'PROMOTIONDISCOUNT')
  const position = discounts < 0 ? others.length : discounts + 1
  return [...others.slice(0, position), ...messages, ...others.slice(position)]
}
