import { joinAreas } from '../frame/area'

export const deliveryArea = joinAreas()
