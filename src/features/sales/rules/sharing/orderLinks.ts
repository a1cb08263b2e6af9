/** The parameters of an order's web link, in their order. They are not decoded. */
export function linkParameters(link: string): [name: string, value: string][] {
  const [, ...query] = link.split('?')
  return query
    .join('?')
    .split('&')
    .flatMap((part): [string, string][] => {
      const place = part.indexOf('=')
      return place > 0 ? [[part.slice(0, place), part.slice(place + 1)]] : []
    })
}

/** The share's id, by which the order's page knows who may see it. */
export const shareIdOf = (link: string): string =>
  linkParameters(link).find(([name]) => name === 'uuid')?.[1] ?? ''

/** The mini programs call the order's number by another name than its web page does. */
const forMiniProgram = (link: string) =>
  linkParameters(link).map(([name, value]): [string, string] => [
    name === 'sn' ? 'ordersSn' : name,
    value,
  ])

export function serviceCardPath(link: string, cid: number): string {
  const query = forMiniProgram(link).map(([name, value]) => `${name}=${value}`)
  return `pages/order/offlineOrderDetail/index?${[`cid=${cid}`, ...query].join('&')}`
}

/** `more` tells the page what to offer at once. The page reads plain JSON, not URL-encoded. */
export function orderPagePath(link: string, cid: number, more: Record<string, string> = {}) {
  const startParam = JSON.stringify({ ...Object.fromEntries(forMiniProgram(link)), ...more })
  return `pages/start/index?cid=${cid}&startParam=${startParam}&goPage=offlineDetail`
}
