import type { BarcodeConfig } from '../types/barcodeRules'

export const NEVER_SAVED_RULE: BarcodeConfig = {
  barcodeType: 'ean13',
  status: 0,
  factoryCode: null,
  startCode: null,
}

/** Codes that start with 69 are issued by the national numbering centre, to certified makers. */
export const startsWith69 = (rule: BarcodeConfig) => rule.factoryCode?.startsWith('69') ?? false

/** Empty fields pass; what is filled in must have its form. */
export function findRuleProblem(rules: BarcodeConfig[]): string | undefined {
  if (rules.some(({ factoryCode }) => factoryCode && !/^\d{8}$/.test(factoryCode))) {
    return '请检查8位厂商识别码'
  }
  const hasBadStart = rules.some(({ startCode }) => startCode && !/^\d{1,4}$/.test(startCode))
  return hasBadStart ? '请检查产品代码起始值' : undefined
}
