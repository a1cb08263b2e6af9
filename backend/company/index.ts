/*
 * Joins warehouses, shop payments, stores and the lists to choose from into one area.
 */
import { joinAreas } from '../frame/area'
import { choiceEndpoints } from './choices'
import { shopPaymentsArea } from './shopPayments'
import { storehousesArea } from './storehouses'
import { storeEndpoints } from './stores'

export const companyArea = joinAreas(storehousesArea, shopPaymentsArea, {
  endpoints: [...storeEndpoints, ...choiceEndpoints],
})
