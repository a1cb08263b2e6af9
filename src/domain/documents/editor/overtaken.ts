import { RequestError, StatusCode, unlessFailed } from '@/foundation/core/http'
import { withSpinner } from '@/foundation/platform'
import type { SavedDocument } from './types'

type Version = SavedDocument['optimisticLockVersion']

/**
 * Goods also seem to lack where a colleague has just completed this very document, which was opened as
 * `before`. Then it is refused as its save would be, so that the user is told what has happened.
 */
export async function refuseIfOvertaken(
  before: Version,
  reading: Promise<{ optimisticLockVersion?: Version }>,
): Promise<void> {
  const now = (await withSpinner(unlessFailed(reading)))?.optimisticLockVersion
  if (before === undefined || now === undefined || before === now) return
  const content = '单据刚被其他人处理过，请核对后再提交'
  throw new RequestError('refused', { body: { statusCode: StatusCode.changedMeanwhile, content } })
}
