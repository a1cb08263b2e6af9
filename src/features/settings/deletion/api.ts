/*
 * Talks to the back end about deleting the account: reading the stored request, fetching the
 * owner's phone number and a code, submitting and withdrawing. Most calls go out with `QUIET` and
 * pass through `failingAs`, which gives an unreported failure the message of that action.
 * Submitting and withdrawing share `decide`, which also judges the reply's status and returns its
 * text.
 */
import {
  accepted,
  diraServices,
  RequestError,
  StatusCode,
  type Envelope,
} from '@/foundation/core/http'
import { getOwnAccount } from '../account/api'
import type { DeletionRequest } from './types'

const QUIET = { ignoreError: true }
const pathOf = (action: string) => `/admin/system/logout/${action}.ac`

/** A request that gets no proper reply fails with this message. */
async function failingAs<Reply>(message: string, request: Promise<Reply>): Promise<Reply> {
  try {
    return await request
  } catch (error) {
    // Errors of another class, and those already marked as reported, go on unchanged; only the
    // rest get the new message, and they keep their `kind`.
    if (!(error instanceof RequestError) || error.reported) throw error
    throw new RequestError(error.kind, { message })
  }
}

/** Only a plain no gives its own reason. */
async function decide(request: Promise<Envelope>, failure: string): Promise<string> {
  const reply = await failingAs(failure, request)
  const { statusCode } = reply
  const isUnderstood = statusCode === StatusCode.success || statusCode === StatusCode.failure
  // For a status that is neither success nor failure, `accepted` gets an object without the
  // reply's content, so that content never serves as the reason.
  accepted(isUnderstood ? reply : { object: undefined }, failure)
  return reply.content ?? ''
}

export async function getLogoutState(): Promise<DeletionRequest> {
  type Reply = Envelope<DeletionRequest>
  const failure = '用户信息获取失败!'
  const request = diraServices.post<Reply>(pathOf('getLogoutState'), undefined, QUIET)
  // Nothing stored becomes an empty object, so callers can read `state` and `reason` without a
  // null check.
  return accepted(await failingAs(failure, request), failure) ?? {}
}

export const getOwnPhone = async () =>
  (await failingAs('获取注册人手机号失败!', getOwnAccount(QUIET))).cellphone

/** Gives the back end's message, as the next two do. */
export async function getSmsForLogout(cellphone: string, reason: string) {
  const form = { cellphone, reason }
  const reply = await diraServices.postEncode<Envelope>(pathOf('getSmsForLogout'), form)
  accepted(reply, '获取验证码失败')
  return reply.content
}

export const submitDeletion = (params: { reason: string; smsCode: string }) =>
  decide(diraServices.get(pathOf('logoutConfirm'), { ...QUIET, params }), '确认注销账号失败')

export const withdrawDeletion = () =>
  decide(diraServices.post(pathOf('cancelLogout'), undefined, QUIET), '撤回注销账号失败')
