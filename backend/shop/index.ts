/*
 * Joins the areas of the shop into a single one. The shop's documents take part with their schema
 * alone, so they stand in the list as a bare object among areas that are imported whole.
 */
import { joinAreas } from '../frame/area'
import { baseConfigArea } from './baseConfig'
import { commoditiesArea } from './commodities'
import { customerServiceArea } from './customerService'
import { shopDocumentsSchema } from './documents'
import { freightArea } from './freight'
import { frontArea } from './front'
import { homeArea } from './home'
import { paymentsArea } from './payments'
import { shopRecordArea } from './shopRecord'
import { visitorsArea } from './visitors'

export const shopArea = joinAreas(
  baseConfigArea,
  freightArea,
  commoditiesArea,
  { schema: shopDocumentsSchema },
  shopRecordArea,
  frontArea,
  paymentsArea,
  customerServiceArea,
  visitorsArea,
  homeArea,
)
