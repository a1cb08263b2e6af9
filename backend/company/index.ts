import type { Area } from '../frame/area'
import { choiceEndpoints } from './choices'
import { storeEndpoints } from './stores'

export const companyArea: Area = { endpoints: [...storeEndpoints, ...choiceEndpoints] }
