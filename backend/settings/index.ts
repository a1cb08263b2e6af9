import { joinAreas } from '../frame/area'
import { configArea } from './config'
import { rolesArea } from './roles'
import { staffArea } from './staff'

export const settingsArea = joinAreas(staffArea, rolesArea, configArea)
