export const STRENGTHS = [
  { name: '批量分享', icon: 'apps-o', text: '一次选好多款商品，发给客户只要一张卡片' },
  { name: '高效看款', icon: 'eye-o', text: '客户点开小程序就能看图、看规格、看价格' },
  { name: '不漏单', icon: 'notes-o', text: '客户看中直接下单，订单自动进入系统' },
]
