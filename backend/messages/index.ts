import { joinAreas } from '../frame/area'

export const messagesArea = joinAreas()
