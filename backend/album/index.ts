import { joinAreas } from '../frame/area'
import { mediaArea } from './library/media'
import { postsArea } from './posts'
import { viewsArea } from './posts/views'

export const albumArea = joinAreas(mediaArea, postsArea, viewsArea)
