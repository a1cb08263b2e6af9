/*
 * Builds the endpoints that list, attach and remove the pictures of an order, for callers that
 * supply the paths and the rights. Each request first goes through one shared check that finds the
 * order and tests the user. Only the id which that check returns reaches the SQL.
 */
import type { Right } from '@/foundation/core/constants/rights'
import { readAsked } from '../books/documents'
import { checkMayChange } from '../books/scope'
import type { DocumentKind, DocumentRow } from '../books/types'
import { findPicture } from '../files/pictures'
import { type Call, type Endpoint, endpoint, requireRight } from '../frame/area'
import { ok, refuse } from '../frame/replies'

type Action = 'view' | 'edit'

const ATTACHED = `
  SELECT documentImages.id, imgId, url AS imgUrl
  FROM documentImages JOIN pictures ON pictures.id = imgId
  WHERE documentId = ? ORDER BY documentImages.id`

/** How a request names its order, and how the reply holds the pictures. */
interface Naming {
  read(call: Call): DocumentRow
  listed(rows: unknown[]): object
}

/**
 * Used where the caller passes no naming: the order comes by its `orderId`, and the pictures go
 * out under `rows`.
 */
const BY_ID: Naming = {
  read: (call) => readAsked(call, call.input.requiredNumber('orderId')),
  listed: (rows) => ({ rows }),
}

/** The pictures attached to orders of these kinds, each kind under its own rights. */
export function pictureEndpoints(
  paths: Record<'list' | 'attach' | 'remove', string>,
  rights: Partial<Record<DocumentKind, Record<Action, Right | Right[]>>>,
  { read, listed }: Naming = BY_ID,
): Endpoint[] {
  // A kind that has no entry in `rights` is refused as if the order did not exist. Editing also
  // needs `checkMayChange`, which viewing skips.
  function orderIdOf(call: Call, action: Action): number {
    const { user } = call
    const order = read(call)
    const needed = rights[order.kind]?.[action] ?? refuse('单据不存在或已被删除')
    requireRight(user, ...[needed].flat())
    if (action === 'edit') checkMayChange(user, order)
    return order.id
  }

  return [
    endpoint(paths.list, (call) => listed(call.db.all(ATTACHED, orderIdOf(call, 'view')))),

    endpoint(paths.attach, (call) => {
      const documentId = orderIdOf(call, 'edit')
      // The ids come as one text: "4,7" attaches pictures 4 and 7, each looked up before its row
      // is written.
      for (const imgId of call.input.text('imgIds').split(',').map(Number)) {
        if (!findPicture(call.db, imgId)) refuse('图片不存在')
        const sql = 'INSERT OR IGNORE INTO documentImages (documentId, imgId) VALUES (?, ?)'
        call.db.run(sql, documentId, imgId)
      }
      return ok()
    }),

    endpoint(paths.remove, (call) => {
      // Removing a picture that is not attached deletes no row and still answers ok.
      const sql = 'DELETE FROM documentImages WHERE documentId = ? AND imgId = ?'
      call.db.run(sql, orderIdOf(call, 'edit'), call.input.requiredNumber('imgId'))
      return ok()
    }),
  ]
}
