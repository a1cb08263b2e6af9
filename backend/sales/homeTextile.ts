import type { HomeTextileMark } from '@/foundation/session/types'
import { endpoint } from '../frame/area'
import { ok } from '../frame/replies'

const [HOME_TEXTILE, ORDINARY] = [1, 2]

/** An order is one of home textiles as soon as one of its goods is. */
const HOME_TEXTILE_LINE = `
  SELECT 1 FROM documents JOIN documentLines ON documentId = documents.id
  JOIN skus ON skus.id = goodsId JOIN spus ON spus.id = spuId WHERE ordersSn = ? AND homeTextileType`

export const homeTextileEndpoints = [
  endpoint('/admin/inner/sale/queryHomeTextileListByOrderSns.ac', ({ db, input }) =>
    ok<HomeTextileMark[]>(
      input.jsonList<string>('text').map((orderSn) => ({
        orderSn,
        isHomeTextile: db.get(HOME_TEXTILE_LINE, orderSn) ? HOME_TEXTILE : ORDINARY,
      })),
    ),
  ),
]
