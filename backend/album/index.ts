import { joinAreas } from '../frame/area'
import { mediaArea } from './library/media'
import { postsArea } from './posts'
import { viewsArea } from './posts/views'
import { shareArea } from './share'

export const albumArea = joinAreas(mediaArea, postsArea, viewsArea, shareArea)
