import { joinAreas } from '../frame/area'

export const stockArea = joinAreas()
