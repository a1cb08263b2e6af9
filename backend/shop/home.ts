import { type Area, endpoint } from '../frame/area'
import { dmsDocument } from '../frame/published'
import { ok } from '../frame/replies'
import { readAccount } from '../finance/proxyAccount'

const lessons = (origin: string) => [
  {
    title: '第一步：设置收款方式',
    content: '选好顾客怎么付款，以及订单默认的仓库和账户。',
    buttons: [
      {
        ...{ text: '去设置', key: 'brdShopLesson-pay', keyLabel: '去设置支付方式' },
        ...{ isUrl: true, isInApp: true, url: 'eventmenu.brdPaymentSet', authoriy: 'payConfig' },
      },
    ],
  },
  {
    title: '第二步：上架商品',
    content: '从商品库里挑出要卖的商品，一次上架。',
    buttons: [
      {
        ...{ text: '去上架', isUrl: true, isInApp: true, url: 'eventmenu.brdGoodsList' },
        authoriy: 'commodityManView',
      },
    ],
  },
  {
    title: '第三步：把店铺发给顾客',
    content: '发到客户群和朋友圈，顾客点开就能下单。',
    buttons: [
      { text: '分享店铺', isShare: true },
      { text: '看教程', isUrl: true, openInApp: true, url: `${origin}/brd/1` },
    ],
  },
]

/** What the maker shows on the micro-shop's home. */
export const homeArea: Area = {
  endpoints: [
    endpoint(
      '/admin/inner/finance/cash/getWchatShopAccountInfo.ac',
      'proxyAccountCashView',
      (call) => ok({ wechatShopAccount: { proxyAmountNotSettled: readAccount(call.db).balance } }),
    ),
    ...dmsDocument('brdBanner', {
      tips: '新店开张？把店铺链接发到客户群，顾客点开就能下单。',
    }),
    ...dmsDocument('brdMainActivity', {}),
    ...dmsDocument('brdShopLessons', lessons),
  ],
}
