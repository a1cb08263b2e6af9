/** The parts of a shop's goods that can be taken back to what the catalogue has. */
export const SYNC_PARTS = [
  { value: 'baseInfo', text: '基本信息' },
  { value: 'parameterInfo,skuInfo', text: '规格参数、单品价格' },
  { value: 'weight', text: '商品重量' },
  { value: 'pictures', text: '商品图片' },
  { value: 'detailInfo', text: '图文详情' },
] as const

export type SyncPart = (typeof SYNC_PARTS)[number]

const LONG_WORK = '您的商品数量较多，可能需要较长时间，是否继续？'

/** What the user confirms once it is known that all goods will be overwritten. */
export function overwriteQuestion(synType = ''): string {
  const keys = synType.split(',').filter(Boolean)
  if (keys.length === 0) {
    return `将会覆盖全部查询出来的店铺商品的基本信息,单品价格,规格参数,商品相册,图文详情，${LONG_WORK}`
  }
  const named = SYNC_PARTS.filter(({ value }) => value.split(',').some((key) => keys.includes(key)))
  // Here the prices of variants are among their specs.
  const names = named.map(({ text }) => `${text.replace('、单品价格', '')}，`).join('')
  return `将会覆盖全部查询出来的店铺商品的${names}${LONG_WORK}`
}
