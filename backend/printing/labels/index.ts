/*
 * Assembles the label area: the template table, the designs furnished and seeded into it, the
 * endpoints for templates, goods lists and commands, and the published list of label printer
 * types. It also serves the default logo as an image.
 */
import type { LabelPrinterType } from '@/domain/printing/labels/rules/labelSettings'
import { toPng } from '../../files/raster'
import type { Area } from '../../frame/area'
import { dmsDocument } from '../../frame/published'
import { furnishLabels, seedLabels } from './designs'
import { goodsLabelEndpoints } from './goodsLabels'
import { goodsListEndpoints } from './goodsList'
import { labelSchema, templateEndpoints } from './templates'

const LABEL_PRINTERS: LabelPrinterType[] = [
  {
    nameForAndroid: '模拟',
    isNameEqualForAndroid: false,
    modelStrForAndroid: 'DRAWN',
    nameForIOS: '模拟',
    isNameEqualForIOS: false,
    modelStrForIOS: 'DRAWN',
  },
]

/** Stands on a label for a company that has no logo. */
const DEFAULT_LOGO = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><circle cx="46" cy="32" r="4.5"/>
  <path d="M43.3 20.7a16 16 0 1 0 0 22.6" fill="none" stroke="#000" stroke-width="8" stroke-linecap="round"/></svg>`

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
  // The logo is registered on the app directly, since it answers with PNG bytes and not with the
  // reply object of the endpoints.
  mount(app) {
    // Labels and business cards each name it in a folder of their own.
    const folders = ['tavrel/app/common', 'activities/fifthAnniversaryCelebration']
    const paths = folders.map((folder) => `/cdn/img/${folder}/default_logo.png`)
    // The image is converted from the SVG inside the handler, and nothing here keeps it between
    // requests.
    app.on('GET', paths, async (context) =>
      context.body(await toPng(DEFAULT_LOGO, 256), 200, { 'Content-Type': 'image/png' }),
    )
  },
}
