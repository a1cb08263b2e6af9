// prettier-ignore
export const FLOORS = {
  foundation: ['core', 'plugins', 'platform', 'widgets', 'browserPlugins', 'services'],
  /** Only the stand-in has `frame`, `files` and `books`; `session` is the foundation's last room. */
  standIn: ['frame', 'files', 'session', 'books'],
  domain: ['company', 'accounts', 'goods', 'printing', 'lines', 'documents', 'ledger', 'reporting'],
  features: [
    'clients', 'suppliers', 'delivery', 'stock', 'sales', 'purchases', 'finance', 'reports',
    'album', 'shop', 'shopOrders', 'marketing', 'messages', 'aiImport', 'assistant', 'settings',
  ],
  app: ['app'],
}

/** Bottom to top, for the app and the stand-in alike: a room may use only those before it. */
export const ROOMS = Object.values(FLOORS).flat()

/** The room of a file, by its path in the project. What joins the stand-in's rooms is in none. */
export function placeOf(file) {
  const [side, ...rest] = file.split(/[\\/]/)
  if (side === 'src' && rest[0] !== 'app') rest.shift()
  const [room, ...inside] = rest
  return ['src', 'backend'].includes(side) && inside.length > 0 ? { side, room, inside } : undefined
}
