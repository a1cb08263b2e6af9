function splitPair(pair: string): [name: string, value: string] {
  const [name = '', ...rest] = pair.split('=')
  return [name, rest.join('=')]
}

/** The query parameters as they stand in the link, not decoded. */
export function getUrlParam(link: string): Record<string, string> {
  const pairs = link.slice(link.indexOf('?') + 1).split('&')
  return Object.fromEntries(pairs.filter((pair) => pair.indexOf('=') > 0).map(splitPair))
}

/** One decoded parameter, also from a query behind the "#". Undefined when the link lacks it. */
export function getParameterByName(
  name: string,
  link: string | null | undefined,
): string | undefined {
  const literalName = name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
  const found = link?.match(new RegExp(`[?&]${literalName}(?:=([^&#]*)|&|#|$)`))
  if (!found) return undefined
  const value = (found[1] ?? '').replace(/\+/g, ' ')
  try {
    return decodeURIComponent(value)
  } catch {
    // Links come from scanned codes, where a bare "%" is common.
    return value
  }
}
