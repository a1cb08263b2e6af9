/*
 * Supplies the fixed content of the shop's home, namely a banner tip, an empty activity and three
 * lessons, together with the proxy account's balance. It also draws the two hint pictures that
 * show where a buyer sees each price. Apart from the balance, nothing here is read from the
 * database.
 */
import { html } from 'hono/html'
import { type Area, endpoint, openEndpoint } from '../frame/area'
import { dmsDocument } from '../frame/published'
import { ok } from '../frame/replies'
import { readAccount } from '../finance/proxyAccount'

/**
 * A function because the tutorial link needs the origin that the server answers on, which isn't
 * known when the module loads.
 */
const lessons = (origin: string) => [
  {
    title: '第一步：设置收款方式',
    content: '选好顾客怎么付款，以及订单默认的仓库和账户。',
    buttons: [
      {
        text: '去设置',
        key: 'brdShopLesson-pay',
        keyLabel: '去设置支付方式',
        isUrl: true,
        isInApp: true,
        url: 'eventmenu.brdPaymentSet',
        authoriy: 'payConfig',
      },
    ],
  },
  {
    title: '第二步：上架商品',
    content: '从商品库里挑出要卖的商品，一次上架。',
    buttons: [
      {
        text: '去上架',
        isUrl: true,
        isInApp: true,
        url: 'eventmenu.brdGoodsList',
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

/** Where a buyer sees a price, which is framed. */
const priceTips = (name: string, isMarketPrice: boolean) =>
  openEndpoint(`/template/nadmin/css/themes/sky-blue/img/shop/wechat/${name}.png`, () => {
    // The frame must enclose the text drawn below. The price starts at 132 and is framed from 126
    // to 230; the market price starts at 244 and is framed from 236 to 328. Moving a text means
    // changing these numbers too.
    const [x, width] = isMarketPrice ? [236, 92] : [126, 104]
    const drawing = html`<svg
      xmlns="http://www.w3.org/2000/svg"
      viewBox="0 0 360 120"
      font-family="sans-serif"
    >
      <rect width="360" height="120" fill="#f3f4f6" />
      <rect x="16" y="16" width="88" height="88" rx="8" fill="#9fe6e3" />
      <text x="132" y="42" font-size="18">棉语 加厚风衣</text>
      <text x="132" y="86" font-size="20" font-weight="bold" fill="#d92d20">¥269.00</text>
      <text x="244" y="86" font-size="18" fill="#667085" text-decoration="line-through">
        ¥329.00
      </text>
      <rect x="${x}" y="60" width="${width}" height="38" rx="6" fill="none" stroke="#06494a" />
    </svg>`
    // The path ends in .png but the content is SVG, so the header has to name the type for a
    // browser to draw it.
    return new Response(String(drawing), { headers: { 'Content-Type': 'image/svg+xml' } })
  })

/** What the maker shows on the micro-shop's home, and beside the prices of its goods. */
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
    priceTips('priceTips', false),
    priceTips('marketsPriceTips', true),
  ],
}
