/*
 * Gathers the endpoints of four dictionary modules into one area and adds a plain GET route beside
 * them. That route hands out a fixed list of spec templates, each a spec name with named groups of
 * values. A template has the shape that `importProperty.ac` in specs.ts accepts.
 */
import type { SpecTemplate } from '@/domain/goods/types/specs'
import type { Area } from '../../frame/area'
import { barcodeRuleEndpoints } from './barcodeRules'
import { clientItemEndpoints } from './clientItems'
import { goodsDictionaryEndpoints } from './goodsDictionaries'
import { specEndpoints } from './specs'

/**
 * Splits at single spaces, so '34 35 36' gives three values, and a value that itself holds a space
 * cannot be written this way.
 */
const group = (name: string, values: string) => ({ name, values: values.split(' ') })

/** What the download server offers for import. */
const SPEC_TEMPLATES: SpecTemplate[] = [
  {
    name: '颜色',
    groups: [group('默认分组', '黑色 白色 灰色 红色 粉色 黄色 绿色 蓝色 紫色 棕色 米色')],
  },
  { name: '尺码', groups: [group('默认分组', 'XS S M L XL XXL XXXL 均码')] },
  {
    name: '鞋码',
    groups: [group('女鞋', '34 35 36 37 38'), group('男鞋', '39 40 41 42 43 44 45')],
  },
  { name: '童装身高', groups: [group('默认分组', '80 90 100 110 120 130 140 150')] },
  { name: '容量', groups: [group('默认分组', '250ml 330ml 500ml 1L 1.5L 2L 5L')] },
  { name: '净含量', groups: [group('默认分组', '50g 100g 250g 500g 1kg 2.5kg 5kg')] },
  { name: '床品尺寸', groups: [group('默认分组', '1.2米 1.5米 1.8米 2.0米')] },
]

/** The small lists from which other records are described: brands, units, specs and their like. */
export const dictionariesArea: Area = {
  endpoints: [
    ...goodsDictionaryEndpoints,
    ...specEndpoints,
    ...clientItemEndpoints,
    ...barcodeRuleEndpoints,
  ],
  mount(app) {
    // The list goes out as a bare JSON array, not wrapped by `ok` as the replies in specs.ts are.
    app.get('/cdn/res/business/download/zel/data/specImport.json', (context) =>
      context.json(SPEC_TEMPLATES),
    )
  },
}
