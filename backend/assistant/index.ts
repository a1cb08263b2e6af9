import { joinAreas } from '../frame/area'

export const assistantArea = joinAreas()
