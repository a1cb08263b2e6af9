/*
 * Joins the save-key, SMS and picture-code areas into one exported area.
 */
import { joinAreas } from './area'
import { pictureCodeArea } from './pictureCode'
import { saveKeysArea } from './saveKeys'
import { smsArea } from './sms'

export const frameArea = joinAreas(saveKeysArea, smsArea, pictureCodeArea)
