import { joinAreas } from '../frame/area'
import { shippingArea } from './shipping'

export const deliveryArea = joinAreas(shippingArea)
