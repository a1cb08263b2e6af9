import { joinAreas } from '../frame/area'

export const albumArea = joinAreas()
