/*
 * Joins the assistant's four areas into the one that the list of rooms takes.
 */
import { joinAreas } from '../frame/area'
import { chatArea } from './chat'
import { guideArea } from './guide'
import { pictureSearchArea } from './pictureSearch'
import { profileArea } from './profile'

export const assistantArea = joinAreas(chatArea, guideArea, pictureSearchArea, profileArea)
