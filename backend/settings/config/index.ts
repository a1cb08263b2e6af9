/*
 * Joins the company, industry and watermark areas into one area.
 */
import { joinAreas } from '../../frame/area'
import { companyArea } from './company'
import { industryArea } from './industry'
import { watermarkArea } from './watermark'

export const configArea = joinAreas(companyArea, industryArea, watermarkArea)
