import { joinAreas } from '../frame/area'
import { chatArea } from './chat'
import { guideArea } from './guide'
import { profileArea } from './profile'

export const assistantArea = joinAreas(chatArea, guideArea, profileArea)
