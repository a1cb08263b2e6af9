import { joinAreas } from '../frame/area'

export const marketingArea = joinAreas()
