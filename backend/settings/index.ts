import { joinAreas } from '../frame/area'
import { configArea } from './config'

export const settingsArea = joinAreas(configArea)
