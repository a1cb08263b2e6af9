import { joinAreas } from '../frame/area'
import { baseConfigArea } from './baseConfig'
import { commoditiesSchema } from './commodities/schema'

export const shopArea = joinAreas({ schema: commoditiesSchema }, baseConfigArea)
