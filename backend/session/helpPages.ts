/**
 * Holds the texts of the help pages and turns one into a complete HTML document. Each entry
 * carries the key that the app looks up, the name that becomes part of its address, and the text
 * itself. The renderer puts the introduction first, then one chapter for each section, then an
 * optional link and script, and needs neither key nor name. It reads nothing but its argument, so
 * the same page gives the same document on each request.
 */
interface HelpPage {
  /** What the app asks for. */
  key: string
  /** The name of its file. */
  name: string
  /**
   * Shown as the document's title and as the entry's title in the help list. The page body does
   * not repeat it.
   */
  title: string
  /**
   * One paragraph, which opens the page in grey. It is the whole text of a page whose sections are
   * empty.
   */
  introduction: string
  /**
   * Headings with their paragraphs, shown in the order written here. A heading must not be a bare
   * number: JavaScript moves keys such as "2" ahead of the others, while "1. 录入商品" keeps its
   * place.
   */
  sections: Record<string, string[]>
}

/**
 * Stands above HELP_PAGES because the list reads it while the module loads. Some entries append it
 * to the introduction, others give it as a paragraph of its own.
 */
const TRIAL_NOTE = '本文随试用环境提供，正式服务以 Tavrel 发布的文本为准。'

/**
 * Names must be unique, since each becomes an address and an endpoint: "terms" is served at
 * /site/help/terms.html. Keys must keep their exact spelling, odd ones such as
 * HELP_ABLUM_POST_DATA included, because the app finds a page by them. A new entry needs no
 * further wiring; the help list and the endpoints are both made from this array.
 */
export const HELP_PAGES: HelpPage[] = [
  {
    key: 'HELP_TAVREL_USER_HELP',
    name: 'quickStart',
    title: '快速上手',
    introduction: '三步开始用 Corvio 做生意。',
    sections: {
      '1. 录入商品': [
        '在首页点“商品管理”新增商品，填写名称、单位和价格。有条码的商品可以直接扫码。',
      ],
      '2. 开销售单': ['在首页点“开销售单”，选择客户和商品，核对金额后收款并保存。'],
      '3. 查看单据': ['“销售历史”里有每一张单据，可以在那里查看和打印。'],
    },
  },
  {
    key: 'HELP_DELETE',
    name: 'delete',
    title: '为什么不能删除',
    introduction: '已经用在单据里的资料不能删除，否则历史单据和报表就对不上了。',
    sections: {
      可以怎么做: ['不再使用的商品、员工和仓库可以停用。停用后开单时不再出现，历史单据照常可查。'],
    },
  },
  {
    key: 'HELP_UPSTREAMCLIENT',
    name: 'referrer',
    title: '怎样设置分销推荐人',
    introduction: '客户和推荐人都绑定微商城会员后，才能建立推荐关系。',
    sections: { 绑定会员: ['把微商城链接发给客户，请她用客户资料里的手机号登录。'] },
  },
  {
    key: 'HELP_BATCH_OPEN_POWER',
    name: 'batch-share-right',
    title: '怎样开通批量推款',
    introduction: '批量推款需要查看微商城商品的权限。',
    sections: {
      开通权限: [
        '请管理员打开“员工管理”里的“角色权限”，为您的角色勾选“在其他页面使用商品”的“查看”。',
      ],
    },
  },
  {
    key: 'HELP_SPIKE_COURSE_AND_RULE',
    name: 'flash-sale-rules',
    title: '秒杀教程与规则',
    introduction: '秒杀是在限定时间里，用限定数量的低价商品吸引客户下单。',
    sections: { 规则: ['上线后才对客户可见，要修改请先下线。开始后只能停止，不能再次上线。'] },
  },
  {
    key: 'HELP_SPIKE_HOW_TO_DO',
    name: 'flash-sale-steps',
    title: '怎么做秒杀',
    introduction: '选好商品，定好时间和价格，就可以开始。',
    sections: {
      操作步骤: ['新建活动，填写名称和起止时间，再添加商品，设置秒杀价和数量。保存后记得上线。'],
    },
  },
  {
    key: 'HELP_SPIKE_POPULARIZE_COURSE',
    name: 'flash-sale-promotion',
    title: '秒杀推广教程',
    introduction: '活动开始前告诉客户，来的人更多。',
    sections: { 推广方式: ['活动上线后，可以分享海报和链接，也可以用短信或公众号通知客户。'] },
  },
  {
    key: 'HELP_OPERATION_SALE',
    name: 'operation-sale',
    title: '销售单里的公众号',
    introduction: '客户关注公众号后，开单、发货都会自动通知到微信。',
    sections: { 邀请关注: ['在销售单详情的“更多”里选“邀请关注公众号”，让客户扫码。'] },
  },
  {
    key: 'HELP_OPERATION_CLIENT',
    name: 'operation-client',
    title: '客户管理里的公众号',
    introduction: '把粉丝与客户关联后，客户才能收到自己的单据和对账单。',
    sections: { 关联粉丝: ['在客户详情选“公众号粉丝”，从粉丝列表里找到她。'] },
  },
  {
    key: 'HELP_WECHAT_FLASHSALE',
    name: 'notice-flash-sale',
    title: '用公众号通知秒杀活动',
    introduction: '活动开始前通知客户，来的人更多。',
    sections: { 设置通知: ['选择秒杀活动、客户和时间，到时间自动发送。'] },
  },
  {
    key: 'HELP_WECHAT_COUPON',
    name: 'notice-coupon',
    title: '用公众号通知优惠券',
    introduction: '通知只发给可以领取这张优惠券的客户分类。',
    sections: { 设置通知: ['选择优惠券后，客户分类会自动选好，也可以自己调整。'] },
  },
  {
    key: 'HELP_WECHAT_PURCHASE',
    name: 'notice-purchase',
    title: '采购后通知客户',
    introduction: '新货到店，马上告诉客户。',
    sections: { 操作步骤: ['打开采购单详情，点“通知客户”，单据里的商品会自动选好。'] },
  },
  {
    key: 'HELP_WECHAT_GOODSLIST',
    name: 'notice-goods-list',
    title: '从商品列表通知客户',
    introduction: '一次通知多种商品。',
    sections: { 操作步骤: ['在公众号页点“商品通知”，选择商品和客户后发送。'] },
  },
  {
    key: 'HELP_WECHATPLATFORM_MENU',
    name: 'official-account-menu',
    title: '怎样设置公众号菜单',
    introduction: '一级菜单最多3个，每个下面最多5个子菜单。',
    sections: { 发布失败: ['请先确认公众号已授权，并且每个菜单都设置了内容。'] },
  },
  {
    key: 'HELP_MICRO_SHOP',
    name: 'micro-shop',
    title: 'Brindle微商城',
    introduction: '把商品上架到微商城，客户在微信里就能看款、查价、下单。',
    sections: {
      分享商品: ['上架后的商品可以用链接、小程序卡片或二维码海报发给客户。'],
      客户归属: ['每个链接和二维码都带有分享人，由此而来的客户记在分享人名下。'],
    },
  },
  {
    key: 'HELP_SCAN_IMPORT_GOODS',
    name: 'scan-import',
    title: '怎样扫码导入',
    introduction:
      '供应商也用 Corvio 时，扫他销售单上的二维码，就能把整张单据转为自己的采购草稿单。',
    sections: {
      匹配商品: [
        '按货号或按条码，找出哪些商品已经有了。没有的会新增，重复或已停用的由您决定怎么处理。',
      ],
      确认采购: ['导入只生成草稿。核对数量和金额并完成采购后，库存和欠款才会变化。'],
    },
  },
  {
    key: 'HELP_TAVREL_TERMS',
    name: 'terms',
    title: 'Tavrel服务条款',
    introduction: `欢迎使用 Corvio。使用前请阅读以下条款，登录即表示您接受这些条款。${TRIAL_NOTE}`,
    sections: {
      '一、服务内容': [
        'Corvio 为批发和零售商户提供商品、库存、开单、收款、打印和经营报表等功能。经营数据保存在服务器上，使用时需要连接网络。',
      ],
      '二、帐号与权限': [
        '公司负责人可以为员工开设帐号并分配权限。通过某一帐号进行的操作，视为该帐号使用人的操作。',
        '请妥善保管密码。多人共用一部手机时，请在用完后退出登录。',
      ],
      '三、您的数据': [
        '您录入的商品、客户和单据归您的公司所有，我们仅为提供服务而处理它们。',
        '体验帐号由所有访客共用，其中的数据人人可见，并可能被清空。请不要在其中录入真实资料。',
      ],
      '四、使用规则': [
        '请不要利用本服务从事违法经营，不要冒用他人帐号，也不要干扰服务的运行。录入客户的个人信息前，请先取得对方同意。',
      ],
      '五、变更与终止': [
        '条款有重要变更时，我们会在应用内告知。您可以随时停止使用，并申请注销帐号。',
      ],
    },
  },
  {
    key: 'HELP_TAVREL_POLICY',
    name: 'privacy',
    title: 'Tavrel隐私保护协议',
    introduction: `本协议说明 Corvio 收集哪些信息、为什么收集，以及您可以怎样管理它们。${TRIAL_NOTE}`,
    sections: {
      '一、我们收集的信息': [
        '帐号信息：手机号或帐号名、姓名和所属公司，用于登录和区分权限。',
        '经营数据：您录入的商品、客户、单据和图片，用于提供各项功能。',
        '设备与使用信息：设备型号、系统版本、屏幕尺寸、功能使用和出错记录，用于适配设备和排查故障。',
      ],
      '二、手机权限': [
        '相机用于扫码和拍照，相册用于选择和保存图片，蓝牙用于连接打印机和扫码枪，通讯录用于导入客户。',
        '每项权限都只在您用到相应功能时申请。拒绝授权不影响其他功能。',
      ],
      '三、保存在手机上的内容': [
        '手机会记住您的帐号、个人偏好和尚未保存的单据。密码和手势图案只以摘要形式保存，退出登录后不再用于自动登录。',
      ],
      '四、第三方服务': ['消息推送、使用统计和一键登录由第三方提供，只在您同意本协议之后启动。'],
      '五、您的权利': [
        '您可以查看和更正自己的信息，在系统设置中收回权限，或通过公司负责人申请删除帐号。',
      ],
    },
  },
  {
    key: 'HELP_PRINT_QRCODE_IN_BILL',
    name: 'receiptCodes',
    title: '单据上的二维码',
    introduction: '每种单据最多可以打印3个二维码。',
    sections: {
      电子小票: ['每张销售单都有自己的二维码，客户扫码后用手机号登录，就能查看这张单据。'],
      自己的二维码: ['点“添加二维码”，输入链接或扫描现成的码。保存后请先打印一张，扫码验证。'],
    },
  },
  {
    key: 'HELP_SCAN_PAY_APPLY',
    name: 'scanToPay',
    title: '开通扫码收款',
    introduction: '开通Tavrel支付后，开单时扫客户的微信或支付宝付款码即可收款。',
    sections: { 怎样开通: ['请由公司负责人联系Tavrel客服申请。', TRIAL_NOTE] },
  },
  {
    key: 'HELP_POS_APPLY',
    name: 'posTerminal',
    title: '申请POS机',
    introduction: '在智能POS机上使用Corvio，开单时可以直接刷卡收款。',
    sections: { 怎样申请: ['请由公司负责人联系Tavrel客服申请。', TRIAL_NOTE] },
  },
  {
    key: 'HELP_COST_ALGORITHM',
    name: 'cost',
    title: '库存成本算法',
    introduction:
      '移动加权平均：每次采购入库后，按仓库重新计算平均成本。商品采购价：以商品资料中的采购价为成本。修改或撤销采购单后，由该单得出的成本和利润会重新计算，其他已记录的成本保持不变。试用环境始终按移动加权平均计算。',
    sections: {},
  },
  {
    key: 'HELP_RECEIPT_DETAIL',
    name: 'write-off',
    title: '核销功能',
    introduction: '开启后，收款时可以选择这笔钱结清哪些欠款单据，每张单据还欠多少一目了然。',
    sections: {},
  },
  {
    key: 'HELP_DOWNSTREAM_PRICE',
    name: 'downstream-price',
    title: '下游同步价格规则',
    introduction: '客户扫码导入您的销售单时，商品带上单价、折后价，或者不带价格。',
    sections: {},
  },
  {
    key: 'HELP_RECEIPT_PUSH',
    name: 'receipt-push',
    title: '收款信息推送设置',
    introduction: '正式服务在这里绑定微信，客户付款后会收到通知。试用环境不推送消息。',
    sections: {},
  },
  {
    key: 'HELP_SORT_IN_BILL',
    name: 'sort-in-bill',
    title: '商品排序',
    introduction: '商品多的单据，排好顺序再核对、拣货会快很多。',
    sections: {
      怎样排序: [
        '点商品列表右上角的排序按钮，选择货号、名称、库存或库位。再选一次同一项，顺序就倒过来。',
      ],
      打印: ['排序后再打印，小票上的商品就按屏幕上的顺序排列，单据也会记住这个顺序。'],
    },
  },
  {
    key: 'HELP_ABLUM_POST_DATA',
    name: 'albumReport',
    title: '相册动态报表',
    introduction: '开启推送后，您会收到客户浏览相册动态的统计。',
    sections: {},
  },
  {
    key: 'HELP_GOODS_ALBUM',
    name: 'goodsAlbum',
    title: '商品相册',
    introduction: '商品相册把您的商品图片展示给客户。',
    sections: { 印在单据上: ['在“打印二维码”中开启“商品相册”，客户扫单据上的码就能浏览商品。'] },
  },
  {
    key: 'HELP_BRD_ABLUM_CONTROL',
    name: 'albumQuality',
    title: '相册图片质量',
    introduction: '质量越高，图片越清楚，占用的流量和存储空间也越多。可在“个人设置”中修改。',
    sections: {},
  },
  {
    key: 'HELP_PRINT_PACKELABEL',
    name: 'packageLabel',
    title: '贴包单模板',
    introduction: '贴包单贴在包裹上，写明是哪位客户的哪张单。',
    sections: {
      排版: ['先填纸张大小，再添加字段、文字和图片。点一下画布上的内容，就能移动它或改变大小。'],
    },
  },
  {
    key: 'HELP_REMOTE_PRINT',
    name: 'remotePrint',
    title: '远程打印',
    introduction: '人在外面，也能让店里的打印机打出单据。',
    sections: {
      店里的手机: ['在“销售”页打开“远程打印”，开启接收并选好打印机，然后停留在这一页。'],
      外面的手机: ['在单据详情的“更多”里点“远程打印”，填写份数。'],
    },
  },
  {
    key: 'HELP_BLUE_PRINT_PAIR',
    name: 'printerPairing',
    title: '连接蓝牙打印机',
    introduction: '打印机只需连接一次，之后会自动使用。',
    sections: {
      连接: ['打开打印机电源和手机蓝牙，在打印机列表中点它的名称。配对码通常是 0000 或 1234。'],
      找不到打印机: [
        '一台打印机同时只能连接一部手机，请先在其他手机上断开，再重启打印机。',
        '安卓手机搜索蓝牙设备时，需要允许“附近的设备”或位置权限。',
      ],
    },
  },
]

/**
 * Shared by all pages. The last rule greys the introduction and relies on its being the first
 * element in the body; anything put before it would leave it looking like ordinary text.
 */
const STYLE = `
  body { margin: 0; padding: 20px 20px 48px; color: #1b1f23; font: 15px/1.75 sans-serif }
  h2 { margin: 24px 0 0; font-size: 16px }
  p { margin: 8px 0 0 }
  body > p:first-child { margin: 0; color: #687078 }
`

/**
 * Joins without a separator, because an array placed directly in a template string would show
 * commas between its items. An empty list gives an empty string.
 */
const paragraphs = (texts: string[]) => texts.map((text) => `<p>${text}</p>`).join('')

/**
 * Leaves key and name out of its argument, so a page that is not in the list can be rendered too.
 * A full entry of HELP_PAGES fits as well, and its two extra fields are ignored. The empty default
 * for script matters: undefined would appear as a word at the end of the page.
 */
export function renderHelpPage({
  title,
  introduction,
  sections,
  link,
  script = '',
}: Omit<HelpPage, 'key' | 'name'> & {
  /**
   * Shown as a last paragraph below all chapters. Without it, nothing is added, not even an empty
   * paragraph.
   */
  link?: { text: string; address: string }
  /**
   * Goes at the end of the body, so the elements above exist by the time it runs.
   */
  script?: string
}): Response {
  // Each section becomes a heading followed by its paragraphs. The entry "terms" has five sections
  // and gives five chapters, with two paragraphs under the second; "cost" has none, so its page
  // ends after the introduction.
  const chapters = Object.entries(sections).map(
    ([heading, texts]) => `<h2>${heading}</h2>${paragraphs(texts)}`,
  )
  // The doctype comes directly after the opening quote, so the browser uses standards mode. Head
  // tags are left out, which HTML allows: the parser puts the title and style into a head by
  // itself. The viewport line makes a phone lay the page out at its own width and not as a
  // shrunken desktop page.
  const html = `<!doctype html>
    <html lang="zh-CN">
      <meta name="viewport" content="width=device-width, initial-scale=1">
      <title>${title}</title>
      <style>${STYLE}</style>
      <body>${paragraphs([introduction])}${chapters.join('')}${
        link ? `<p><a href="${link.address}">${link.text}</a></p>` : ''
      }${script && `<script>${script}</script>`}</body>
    </html>`
  // The charset has to be in the header, as the document itself doesn't declare one. A string body
  // is sent as UTF-8, and without the charset a browser might guess another encoding and garble
  // the Chinese text.
  return new Response(html, { headers: { 'Content-Type': 'text/html; charset=utf-8' } })
}
