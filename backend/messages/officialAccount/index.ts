import type { Area } from '../../frame/area'
import { fanEndpoints } from './fans'
import { fanSection } from './fanSection'
import { menuEndpoints, menuSchema, seedMenu } from './menu'
import { repliesSchema, replyEndpoints, seedReplies } from './replies'

/** What the company does with its official account, and its fans' side of it. */
export const officialAccountArea: Area = {
  schema: repliesSchema + menuSchema,
  seed(db) {
    seedReplies(db)
    seedMenu(db)
  },
  endpoints: [...fanEndpoints, ...replyEndpoints, ...menuEndpoints],
  outside: [fanSection],
}
