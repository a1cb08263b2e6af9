/*
 * Serves the public documents: configuration, app version, the help page list, the help pages and
 * the industry tree. A request's origin is put in front of site paths, so the links lead back to
 * the server that was asked. The help list and the page endpoints both take their paths from
 * helpPath and their entries from HELP_PAGES, so each listed address has a page behind it.
 */
import { dmsDocument } from '../frame/published'
import type { CommonConfig, HelpDocument } from '@/foundation/core/serverConfig'
import { openEndpoint } from '../frame/area'
import { HELP_PAGES, renderHelpPage } from './helpPages'
import { INDUSTRY_TREE } from './industryTree'
import { COMMUNITY_PAGE, FINANCE_PAGE } from './maker/framedPages'

/**
 * Both order remarks start from these columns. The first spreads them into a new array to add the
 * price, which leaves this one at four columns for the second.
 */
const REMARK_COLUMNS = [
  { ename: 'goodsName', cname: '商品名称' },
  { ename: 'goodsSn', cname: '货号' },
  { ename: 'specs', cname: '规格' },
  { ename: 'quantity', cname: '数量' },
]

const commonConfig: CommonConfig = {
  deliveryServiceOrderRemark: [...REMARK_COLUMNS, { ename: 'price', cname: '单价' }],
  deliveryServiceEOrderRemark: REMARK_COLUMNS,
  eOrderAuthErrorMessage: '请到物流设置界面完善物流信息并绑定菜鸟用户',
  posDevice: ['APOS A8 Android 5.1.1', 'Browser POS'],
  pdaDevice: ['TZ-H5 Android 11'],
  batchPrintConfig: {
    isAndroid: { defaultTimeOut: 1000, factor: 2 },
    isIOS: { defaultTimeOut: 1500, factor: 1 },
  },
  currencySymbolOptions: [
    { value: '¥', title: '¥ 人民币' },
    { value: '$', title: '$ 美元' },
    { value: 'HK$', title: 'HK$ 港元' },
    { value: '€', title: '€ 欧元' },
    { value: '£', title: '£ 英镑' },
  ],
  longQrLinkList: ['weixin.qq.com', 'qr.alipay.com'],
}

/**
 * Built per request because the links need the origin. The share link names the help page
 * "micro-shop", so renaming that entry in HELP_PAGES breaks it.
 */
const commonConfigAt = (origin: string): CommonConfig => ({
  ...commonConfig,
  goodsShareBdlLink: origin + helpPath('micro-shop'),
  businessCommunity: { openType: 3, openLink: origin + COMMUNITY_PAGE, title: '生意圈' },
  mainMenuConfig: [
    { value: 'finService', isShow: true, url: origin + FINANCE_PAGE, title: '金融服务' },
  ],
  aboutConfig: {
    tel: { key: '客服电话', name: '400-000-0000', value: 'tel:4000000000' },
    wechat: { key: '微信公众号', name: 'Tavrel科技' },
    website: { key: '官网', name: 'Tavrel官网', value: `${origin}/site/index.html` },
  },
})

const FRAMED_PAGE = 1
/**
 * "quickStart" gives /site/help/quickStart.html. It must stand above documentEndpoints, which
 * calls it while the module loads.
 */
const helpPath = (name: string) => `/site/help/${name}.html`

function helpDocumentsAt(origin: string): HelpDocument[] {
  return HELP_PAGES.map(({ key, name, title }) => ({
    key,
    url: origin + helpPath(name),
    type: FRAMED_PAGE,
    tittle: title,
  }))
}

/** What the maker publishes for everybody. None of it needs a session. */
export const documentEndpoints = [
  ...['', '/cvo'].flatMap((site) => [
    openEndpoint(`${site}/download/data/commonConfig.json`, ({ origin }) => commonConfigAt(origin)),
    openEndpoint(`${site}/download/data/partAppVersion.json`, () => ({})),
    openEndpoint(`${site}/download/data/commonConfig_android.json`, ({ origin }) =>
      commonConfigAt(origin),
    ),
  ]),
  openEndpoint('/cvo/download/data/helpDocumentList.json', ({ origin }) => ({
    helpDocumentUrlList: helpDocumentsAt(origin),
  })),
  ...HELP_PAGES.map((page) => openEndpoint(helpPath(page.name), () => renderHelpPage(page))),
  ...dmsDocument('industryTree', INDUSTRY_TREE),
]
