import type { HalvingType, PaperSize, PrintField, PrintTemplate } from '../types'

export const PAPER_SIZES = ['58mm', '80mm', '110mm', 'ep-basic'] as const

export const PAPER_NAMES: Record<PaperSize, string> = {
  '58mm': '58mm',
  '80mm': '80mm',
  '110mm': '110mm',
  'ep-basic': '针式打印纸',
}

/** How much a line of each paper holds, against a line of 80 mm. */
const LINE_SHARES: Record<PaperSize, number> = {
  '58mm': 2 / 3,
  '80mm': 1,
  '110mm': 17 / 12,
  'ep-basic': 5 / 3,
}

/** A template as the builders read it. */
export interface TemplateSettings {
  printTpl: PaperSize
  halvingType: HalvingType
  /** Bytes to a line. */
  width: number
  printTimes: number
  templateName: string
  headerText: string
  footerText: string
  printType?: string
  isUserConfig: boolean
  /** Without a saved template every field prints. */
  prints: (field: string) => boolean
}

export function parseTemplateType(templateType = ''): [PaperSize, HalvingType] {
  const [paper, halving] = templateType.split(' ')
  return [
    PAPER_SIZES.find((size) => size === paper) ?? '80mm',
    halving === 'trisection' || halving === 'all' ? halving : 'halving',
  ]
}

export function formatTemplateType(paper: PaperSize, halvingType: HalvingType): string {
  return paper === 'ep-basic' ? `${paper} ${halvingType}` : paper
}

export function chosenColumnsOf(template?: Partial<PrintTemplate>): string[] {
  return (template?.selectColumnNames ?? '').split(',').filter(Boolean)
}

/** These say more of a line than the line itself. Each has this name in every configuration. */
const EXTRAS = [
  'unitConvert',
  'unitConvertToMainUnit',
  'unitConvertToMainUnitShowTotal',
  'totalQuantityUnitConvert',
  'mainUnit',
  'mainUnitPrice',
  'isNeedSpecInfoToNewLine',
  'unitInSingleColumn',
]

/**
 * Whether a field that the template does not name prints all the same. A configuration may know it
 * under a name of its own, and what cannot be chosen has not been switched off. Without a known
 * configuration the template alone decides.
 */
export function isNeverOffered(field: string, offered: readonly PrintField[]): boolean {
  return (
    offered.length > 0 && !EXTRAS.includes(field) && !offered.some(({ name }) => name === field)
  )
}

export function dealConfigData(
  template: PrintTemplate | undefined,
  printLineByteSize: number,
  offered: readonly PrintField[] = [],
): TemplateSettings {
  const [printTpl, halvingType] = parseTemplateType(template?.templateType ?? '')
  const checkColumns = new Set(chosenColumnsOf(template))
  return {
    printTpl,
    halvingType,
    width: Math.round(printLineByteSize * LINE_SHARES[printTpl]),
    printTimes: template?.printTimes || 1,
    templateName: template?.templateName ?? '',
    headerText: template?.headerText ?? '',
    footerText: template?.footerText ?? '',
    printType: template?.printType || undefined,
    isUserConfig: !!template,
    prints: (field) => !template || checkColumns.has(field) || isNeverOffered(field, offered),
  }
}
