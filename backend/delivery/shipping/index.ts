/*
 * Joins the shipping parts into one area: tables, seed, the courier's outside section, the hook
 * for paid goods that leave, and the endpoints. The parts meet here only as values, and their
 * calls to each other stay in their own modules.
 */
import type { Area } from '../../frame/area'
import { companyEndpoints } from './companies'
import { ACCREDIT, courierEndpoints, courierSection } from './courier'
import { deliveryEndpoints } from './deliveries'
import { shippingSchema } from './schema'
import { seedShipping } from './seed'
import { senderEndpoints } from './senders'
import { subscribeOnLeaving, waybillEndpoints } from './waybills'

/** Companies and senders, how each document's goods travel, and the courier who takes them. */
export const shippingArea: Area = {
  schema: shippingSchema,
  resets: [{ businessRecord: ['expressOrders', 'parcelSteps'] }],
  // cainiaoAccount has neither key nor default, so its row has to be put in here. It starts
  // unauthorised.
  furnish: (db) => db.insert('cainiaoAccount', { accredit: ACCREDIT.none }),
  seed: seedShipping,
  outside: [courierSection],
  onPaidGoodsLeave: subscribeOnLeaving,
  endpoints: [
    ...companyEndpoints,
    ...senderEndpoints,
    ...deliveryEndpoints,
    ...waybillEndpoints,
    ...courierEndpoints,
  ],
}
