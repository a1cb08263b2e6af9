/*
 * Holds the shop types, the industries with their pictures, and the settings that a choice of both
 * suggests. The certificate stores the ids, while INDUSTRY_DEFAULTS refers to types and industries
 * by name. A renamed type or industry therefore has to be renamed in the defaults too.
 */
import type { IndustryDefaults } from '@/foundation/session/industry/configTree'

export const ATTRIBUTES = [
  { id: 1, attribute: '批发' },
  { id: 2, attribute: '零售' },
  { id: 3, attribute: '批零兼营' },
]

/**
 * Kept apart from INDUSTRIES because it has no picture. Its id also stands for an industry that
 * the shop has named itself.
 */
export const OTHER_INDUSTRY = { id: 17, name: '其他' }

/** `outline` is the path of its picture, on a square of 24. */
export const INDUSTRIES = [
  {
    id: 12,
    name: '日用百货',
    color: '#e07b39',
    outline: 'M5 8h14l-1 12H6zM9 11V7a3 3 0 0 1 6 0v4',
  },
  {
    id: 2,
    name: '食品酒水',
    color: '#c0463f',
    outline: 'M7 3h10v5a5 5 0 0 1-10 0zM12 13v8M8 21h8M7 7h10',
  },
  {
    id: 1,
    name: '服装鞋帽',
    color: '#8559c7',
    outline: 'M9 4 3 7l2 4 2-1v10h10V10l2 1 2-4-6-3a3 3 0 0 1-6 0z',
  },
  { id: 3, name: '数码家电', color: '#2f78c9', outline: 'M3 5h18v11H3zM12 16v4M8 20h8' },
  {
    id: 4,
    name: '五金建材',
    color: '#5d6b78',
    outline: 'M12 3l8 4.5v9L12 21l-8-4.5v-9zM9 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0',
  },
  {
    id: 5,
    name: '生鲜果蔬',
    color: '#3f9a4b',
    outline: 'M5 19C4 9 10 4 20 4c0 10-5 16-15 15zM3 21 14 10',
  },
  { id: 6, name: '美妆个护', color: '#d1548b', outline: 'M7 14h10v7H7zM9 14V7l6-4v11' },
  {
    id: 35659,
    name: '家居家纺',
    color: '#a9793b',
    outline: 'M3 6v13M3 16h18M21 19v-6a3 3 0 0 0-3-3h-7v6M3 12h8',
  },
]

/**
 * Turns an object into the list form of the document: { showPacketNumber: 1 } becomes one item
 * with configKey 'showPacketNumber' and configValue 1.
 */
function defaults(
  industryAttribute: string,
  industry: string,
  values: Record<string, string | number>,
): IndustryDefaults {
  const configlist = Object.entries(values).map(([configKey, configValue]) => ({
    configKey,
    configValue,
  }))
  return { industryAttribute, industry, configlist }
}

/**
 * Goes into the '默认' entry of all three types; 零售 adds the retail interface to it. With the three
 * industries below, each type has four entries, twelve in all.
 */
const EVERY_SHOP = {
  'goodsSngennerator.enable': 1,
  'goodsSngennerator.prefix': 'SP',
  enableNewReconciliation: 1,
}

/**
 * None of these equals the tree's default: the app would send nothing for it, and a retail shop
 * would never turn wholesale again.
 */
export const INDUSTRY_DEFAULTS = ATTRIBUTES.flatMap(({ attribute }) => [
  defaults(
    attribute,
    '默认',
    attribute === '零售' ? { ...EVERY_SHOP, showRetailInterface: 1 } : EVERY_SHOP,
  ),
  defaults(attribute, '生鲜果蔬', { showPacketNumber: 1, isShowPickUpTime: 1 }),
  defaults(attribute, '食品酒水', { overReturnTipAvailable: 1 }),
  defaults(attribute, '家居家纺', { freestyleCustomizedOrdering: 1 }),
])
