import { joinAreas } from '../frame/area'
import { choiceEndpoints } from './choices'
import { storehousesArea } from './storehouses'
import { storeEndpoints } from './stores'

export const companyArea = joinAreas(storehousesArea, {
  endpoints: [...storeEndpoints, ...choiceEndpoints],
})
