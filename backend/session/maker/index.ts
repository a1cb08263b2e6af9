/*
 * Gathers what the maker offers to the users of all shops into one area. The slots bring their own
 * tables and are joined with endpoints for pictures, label rules, published documents, framed
 * pages and the help college. The section for sending pushes by hand is added beside them.
 */
import { defaultRuleJson, RULE_FILE } from '@/foundation/services/labels/labelRules'
import type { SignInTimes } from '@/foundation/services/links/destinations'
import { endpoint, joinAreas, openEndpoint } from '../../frame/area'
import { dmsDocument } from '../../frame/published'
import { ok } from '../../frame/replies'
import { staffById } from '../staff'
import { artworkEndpoint } from './artwork'
import { collegeEndpoints } from './college'
import { framedPages } from './framedPages'
import { pushSection } from './pushes'
import { slotsArea } from './slots'

/**
 * Takes the user from the session, not from the input, and picks two times from the staff row so
 * that its other fields stay out of the answer.
 */
const signInTimes = endpoint('/admin/pubuser/getUserLoginInfo.ac', ({ db, user }) => {
  const { createTime, lastLoginTime } = staffById(db, user.id)
  return ok<SignInTimes>({ userInfo: { createTime }, userLoginInfoVO: { lastLoginTime } })
})

/** What the maker offers the users of all shops. */
export const makerArea = joinAreas(slotsArea, {
  endpoints: [
    artworkEndpoint,
    signInTimes,
    openEndpoint(`/cdn${RULE_FILE}`, () => defaultRuleJson),
    ...dmsDocument('common', {}),
    ...dmsDocument('homePageBanner', {}),
    ...framedPages,
    ...collegeEndpoints,
    ...dmsDocument('appWechatShare', { type: 'close', blackList: '', whiteList: '' }),
  ],
  outside: [pushSection],
})
