/*
 * Joins the areas of the goods modules, the flash sale tables among them, into one area for the
 * program to take whole.
 */
import { joinAreas } from '../frame/area'
import { batchesArea } from './stock/batches'
import { dictionariesArea } from './dictionaries/index'
import { goodsEditingArea } from './editing/index'
import { flashSaleTables } from './flashSales'
import { goodsListArea } from './list'
import { publishingArea } from './publishing'

export const goodsArea = joinAreas(
  flashSaleTables,
  goodsListArea,
  goodsEditingArea,
  dictionariesArea,
  batchesArea,
  publishingArea,
)
