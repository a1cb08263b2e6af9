/*
 * Joins the member endpoints and the phone number change into one area.
 */
import { joinAreas } from '../../frame/area'
import { memberEndpoints } from './members'
import { numberChangeArea } from './numberChange'

export const staffArea = joinAreas({ endpoints: memberEndpoints }, numberChangeArea)
