import { type Area, endpoint, joinAreas, openEndpoint } from '../../frame/area'
import { dmsDocument } from '../../frame/published'
import { ok } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { proofsSchema } from './proofs'
import { recoveryArea } from './recovery'
import { registrationArea } from './registration'

const startArea: Area = {
  schema: proofsSchema,
  endpoints: [
    // The app reads it only to learn whether it has a network.
    ...dmsDocument('iosScanMethod', {}),
    openEndpoint('/cdn/res/business/download/zel/versions.json', () => [
      { verName: '5.31.0', updateContent: [] },
    ]),
    endpoint('/admin/system/companyConfig/getStartPageImgUrl.ac', ({ db }) =>
      ok({ configValue: readSetting<string>(db, 'startPageImg') }),
    ),
  ],
}

/** What comes before the home screen: the start, registration and a forgotten password. */
export const entryArea = joinAreas(startArea, registrationArea, recoveryArea)
