/*
 * Joins the account endpoints and the choice lists into one area.
 */
import type { Area } from '../frame/area'
import { accountEndpoints } from './accounts'
import { choiceEndpoints } from './choices'

export const accountsArea: Area = { endpoints: [...accountEndpoints, ...choiceEndpoints] }
