/*
 * Joins the map, shipping and express areas into one area.
 */
import { joinAreas } from '../frame/area'
import { expressArea } from './express'
import { mapArea } from './map'
import { shippingArea } from './shipping'

export const deliveryArea = joinAreas(mapArea, shippingArea, expressArea)
