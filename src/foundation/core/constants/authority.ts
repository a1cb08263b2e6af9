/** The rights that guard the main areas of the business. */
export const AuthorityConstant = {
  GOODMAN: 'goods',
  PURCHASEMAN: 'purchase',
  SALEMAN: 'sale',
  STOREMAN: 'storehouse',
  CLIENTMAN: 'client',
  CHARTMAN: 'totalSaleReport',
  FINANCEMAN: 'finance',
  WECHATMAN: 'shop',
  ASSOCIATOR: 'associator',
} as const
