import { joinAreas } from '../frame/area'
import { batchesArea } from './batches'
import { dictionariesArea } from './dictionaries'
import { goodsEditingArea } from './editing'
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
