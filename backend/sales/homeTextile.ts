import type { HomeTextileMark } from '@/foundation/session/types'
import { endpoint } from '../frame/area'
import { ok } from '../frame/replies'

const ORDINARY = 2

/** Neither shop sells home textiles. */
export const homeTextileEndpoints = [
  endpoint('/admin/inner/sale/queryHomeTextileListByOrderSns.ac', ({ input }) =>
    ok<HomeTextileMark[]>(
      input.jsonList<string>('text').map((orderSn) => ({ orderSn, isHomeTextile: ORDINARY })),
    ),
  ),
]
