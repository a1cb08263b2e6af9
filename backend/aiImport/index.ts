import { joinAreas } from '../frame/area'

export const aiImportArea = joinAreas()
