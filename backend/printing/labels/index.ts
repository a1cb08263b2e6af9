import type { LabelPrinterType } from '@/domain/printing/labels/rules/labelSettings'
import type { Area } from '../../frame/area'
import { dmsDocument } from '../../frame/published'
import { furnishLabels, seedLabels } from './designs'
import { goodsLabelEndpoints } from './goodsLabels'
import { goodsListEndpoints } from './goodsList'
import { labelSchema, templateEndpoints } from './templates'

const LABEL_PRINTERS: LabelPrinterType[] = [
  {
    ...{ nameForAndroid: '模拟', isNameEqualForAndroid: false, modelStrForAndroid: 'DRAWN' },
    ...{ nameForIOS: '模拟', isNameEqualForIOS: false, modelStrForIOS: 'DRAWN' },
  },
]

export const labelArea: Area = {
  schema: labelSchema,
  furnish: furnishLabels,
  seed: seedLabels,
  endpoints: [
    ...templateEndpoints,
    ...goodsListEndpoints,
    ...goodsLabelEndpoints,
    ...dmsDocument('labelPrinterTypeList', LABEL_PRINTERS),
  ],
}
