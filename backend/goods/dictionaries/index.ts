import type { Area } from '../../frame/area'
import { barcodeRuleEndpoints } from './barcodeRules'
import { clientItemEndpoints } from './clientItems'
import { goodsDictionaryEndpoints } from './goodsDictionaries'
import { specEndpoints } from './specs'
import { SPEC_TEMPLATES } from './specTemplates'

/** The small lists from which other records are described: brands, units, specs and their like. */
export const dictionariesArea: Area = {
  endpoints: [
    ...goodsDictionaryEndpoints,
    ...specEndpoints,
    ...clientItemEndpoints,
    ...barcodeRuleEndpoints,
  ],
  mount(app) {
    app.get('/cdn/res/business/download/zel/data/specImport.json', (context) =>
      context.json(SPEC_TEMPLATES),
    )
  },
}
