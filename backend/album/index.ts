/*
 * Joins the album's media, videos, posts, view reports, seed data, visitor section and sharing
 * into one area for the backend to take up.
 */
import { joinAreas } from '../frame/area'
import { mediaArea } from './library/media'
import { videosArea } from './library/videos'
import { postsArea } from './posts'
import { viewsArea } from './posts/views'
import { albumVisitors } from './posts/visitors'
import { seedAlbum } from './seed'
import { shareArea } from './share'

export const albumArea = joinAreas(
  mediaArea,
  videosArea,
  postsArea,
  viewsArea,
  { seed: seedAlbum, outside: [albumVisitors] },
  shareArea,
)
