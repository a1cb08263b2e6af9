export interface RouterParamsEntry {
  /** The page of a sub-app, such as "saleOrderDetail". */
  name: string
  params: object
  query: object
}

/** Hands records to a page of another app, by the page's name. An address could not hold them. */
export function createRouterParams() {
  const entries = new Map<string, RouterParamsEntry>()
  return {
    add({ name, params, query }: RouterParamsEntry) {
      entries.set(name, { name, params, query })
    },
    get: (name: string) => entries.get(name),
    del(name: string) {
      entries.delete(name)
    },
  }
}

interface MicroAppRoute {
  path: string
  query?: Record<string, string>
}

export function hashOf({ path, query }: MicroAppRoute): string {
  const hash = path.startsWith('#') ? path : `#${path}`
  const queryText = new URLSearchParams(query).toString()
  return queryText ? `${hash}?${queryText}` : hash
}

/** All apps share the page's address, and each follows the routes under its own `baseroute`. */
export function goMicroApp(route: MicroAppRoute): void {
  location.hash = hashOf(route)
}
