import type { Area } from './frame/area'
import { saveKeysArea } from './frame/saveKeys'
import { sessionArea } from './session'

/** In the order in which a new shop is furnished. */
export const areas: Area[] = [saveKeysArea, sessionArea]
