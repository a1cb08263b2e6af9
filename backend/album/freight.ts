import type { Database } from '../frame/database'

/** The freight template as a poster is told of it, of the `id` 0 for goods that are sent free. */
export const freightOf = (db: Database, templetId?: number | null) =>
  db.get<{ id: number; templetName: string }>(
    'SELECT id, templetName FROM deliveryFeeTemplets WHERE id = ?',
    templetId ?? 0,
  ) ?? { id: 0, templetName: '包邮' }
