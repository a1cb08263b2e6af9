import { joinAreas } from '../frame/area'
import { mapArea } from './map'
import { shippingArea } from './shipping'

export const deliveryArea = joinAreas(mapArea, shippingArea)
