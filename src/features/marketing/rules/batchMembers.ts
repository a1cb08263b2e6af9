import { isValidCellPhoneNo } from '@/foundation/core/text/validation'
import { usableNumber } from '@/foundation/core/text/phoneNumbers'
import type { BatchMember, CrowdMember } from '../crowds/types'

/** The member as coupons and text messages take her: by her client, and with whether she has a mobile. */
export function toBatchMember(member: CrowdMember): BatchMember {
  const disabled = !isValidCellPhoneNo(usableNumber(member.cellphone))
  return {
    ...member,
    id: member.clientId,
    disabled,
    isValidCellPhone: disabled ? '手机号码不支持' : '',
  }
}

export interface PointRate {
  clientName: string
  clientScore: number
  /** So many points are worth `offsetAmount`. */
  offsetPoints: number
  offsetAmount: number
}

export function pointNoticeOf({ clientName, clientScore, offsetPoints, offsetAmount }: PointRate) {
  const greeting = `尊敬的${clientName}先生/女生，您还有${clientScore}积分未使用。`
  if (!offsetPoints || !offsetAmount) return greeting
  return `${greeting}每${offsetPoints}积分，可抵现金${offsetAmount}元。为避免积分到期失效，欢迎您到店选购兑换！`
}
