import { joinAreas } from '../frame/area'
import { baseConfigArea } from './baseConfig'
import { commoditiesArea } from './commodities'
import { freightArea } from './freight'
import { shopSettingsArea } from './settings'

export const shopArea = joinAreas(baseConfigArea, freightArea, commoditiesArea, shopSettingsArea)
