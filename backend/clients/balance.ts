/*
 * Answers a client's balance and points, with 0 for both when no client is found.
 */
import { findClient } from '../books/clients'
import { endpoint } from '../frame/area'

export const balanceEndpoint = endpoint(
  '/admin/inner/finance/banlance/banlanceClientGet.ac',
  ({ db, input }) => {
    const client = findClient(db, input.number('clientId'))
    return { banlance: client?.balance ?? 0, score: client?.score ?? 0 }
  },
)
