/*
 * Joins the staff, role, configuration and work notice areas into one settings area.
 */
import { joinAreas } from '../frame/area'
import { configArea } from './config'
import { rolesArea } from './roles'
import { staffArea } from './staff'
import { workNoticesArea } from './workNotices'

export const settingsArea = joinAreas(staffArea, rolesArea, configArea, workNoticesArea)
