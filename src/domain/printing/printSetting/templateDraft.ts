import { OrderType } from '@/foundation/core/constants/orderType'
import { chosenColumnsOf, formatTemplateType, parseTemplateType } from '../layout/template'
import type { PaperSize, PrintField, PrintTemplate } from '../types'

/** With what is stored, which may be more where it was chosen elsewhere. */
export const copiesOptions = (stored: number) =>
  [...new Set([1, 2, 3, 4, 5, stored])].map((value) => ({ value, text: `${value}份` }))

/** Older templates still name it. */
const RETIRED_FIELD = 'clientBanlance'

const BLANK = { border: 0, templateName: '', headerText: '', footerText: '' }

/**
 * Without a template the draft starts from what prints then: every field, on 80 mm. What is not known
 * of a saved one stays open.
 */
export function draftOf(template: PrintTemplate | undefined, fields: PrintField[]) {
  const [printSize, halvingType] = parseTemplateType(template?.templateType ?? '')
  const { border, templateName, headerText, footerText }: Partial<PrintTemplate> = template ?? BLANK
  return {
    printSize,
    halvingType,
    printTimes: template?.printTimes || 1,
    border,
    templateName,
    headerText,
    footerText,
    checkColumns: template ? chosenColumnsOf(template) : fields.map(({ name }) => name),
  }
}

type TemplateDraft = ReturnType<typeof draftOf>

export function templateOf(orderType: number, draft: TemplateDraft): PrintTemplate {
  const { printSize, halvingType, checkColumns, ...rest } = draft
  return {
    ...rest,
    orderType,
    templateType: formatTemplateType(printSize, halvingType),
    selectColumnNames: checkColumns.filter((name) => name !== RETIRED_FIELD).join(','),
  }
}

/** Whether the server would draw a table on this paper. Receipts of money always have one. */
export function hasTable(orderType: number, paper: PaperSize): boolean {
  const isReceipt = orderType === OrderType.receiptOrder || orderType === OrderType.fastReceiptOrder
  return isReceipt || paper === 'ep-basic' || paper === '110mm'
}
