import { joinAreas } from './area'
import { saveKeysArea } from './saveKeys'
import { smsArea } from './sms'

export const frameArea = joinAreas(saveKeysArea, smsArea)
