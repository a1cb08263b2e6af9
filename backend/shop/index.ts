import { joinAreas } from '../frame/area'
import { baseConfigArea } from './baseConfig'
import { commoditiesSchema } from './commodities/schema'
import { shopSettingsArea } from './settings'

export const shopArea = joinAreas({ schema: commoditiesSchema }, baseConfigArea, shopSettingsArea)
