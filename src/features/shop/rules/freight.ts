import { cut } from '@/foundation/core/numbers/exact'
import { isOn } from '@/foundation/core/numbers/flags'
import type { FreightProvince, FreightRule, SavedTemplet, SentWith } from '../types'

const MOST = 999_999_999.999

/** As it is stored, or being typed: any figure may be missing. */
export type RuleDraft = SentWith<FreightRule, 'deliveryFeeTempletItemAreaList'>

/** Pieces and kilograms have up to three places. What is more is cut off. */
export const cappedNumber = (value: number | null | undefined) =>
  value == null ? value : cut(Math.min(value, MOST), 3)

function findRuleFault(rule: RuleDraft, isGeneral: boolean): string | undefined {
  if (!rule.initNumber) return '请输入首件的数量！'
  if (rule.initFee == null) return '请输入首件的运费！'
  if (!rule.continuedNumber) return '请输入续件的数量！'
  if (rule.continuedFee == null) return '请输入续件的运费！'
  if (!isGeneral && rule.deliveryFeeTempletItemAreaList.length === 0) return '请选择指定地区！'
  return undefined
}

/** Without its amount, every order would be delivered free. */
const lacksFreeAmount = ({ freeAmountEnable, freeAmount }: RuleDraft) =>
  isOn(freeAmountEnable) && !freeAmount

/** `opened` are the rules as they were read: what those did not tell need not be typed. */
export function findTempletFault(
  name: string,
  rules: readonly RuleDraft[],
  opened: readonly RuleDraft[] = [],
): string | undefined {
  if (!name.trim()) return '请输入运费类型名称！'
  for (const [position, rule] of rules.entries()) {
    const fault = findRuleFault(rule, position === 0)
    if (fault) return fault
  }
  const wantsAmounts = !opened.some(lacksFreeAmount)
  return wantsAmounts && rules.some(lacksFreeAmount) ? '请输入满额包邮的金额！' : undefined
}

/** The provinces that the other rules of the template have taken. */
export const takenProvinces = (rules: readonly RuleDraft[], except: RuleDraft) =>
  rules
    .filter((rule) => rule !== except)
    .flatMap((rule) => rule.deliveryFeeTempletItemAreaList.map(({ provinceId }) => provinceId))

export const toRule = (rule: RuleDraft): RuleDraft => ({
  ...rule,
  freeAmountEnable: isOn(rule.freeAmountEnable) ? 1 : 0,
  deliveryFeeTempletItemAreaList: rule.deliveryFeeTempletItemAreaList.map(
    (province): FreightProvince => ({ ...province, isSelected: true }),
  ),
})

export type TempletDraft = Omit<SavedTemplet, 'deliveryFeeTempletItemList'> & {
  deliveryFeeTempletItemList: RuleDraft[]
}
