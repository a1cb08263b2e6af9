/*
 * Serves the web pages that the app shows in a frame or opens by address. The actions page is
 * interactive: a button posts its message to the parent window, and the parent's answers are
 * listed in a log, while messages from other windows are ignored. The other pages are short texts
 * rendered by the help page's renderer, with one address choosing its text by the activity's name.
 */
import { openEndpoint } from '../../frame/area'
import { renderHelpPage } from '../helpPages'

/**
 * A path without the origin, which callers put in front. The offers in the slots rely on its
 * leading slash to tell a page from a state.
 */
export const ACTIONS_PAGE = '/activity/actions.html'
export const COMMUNITY_PAGE = '/mms/information/informationMain.ac'
export const FINANCE_PAGE = '/cvo/finance/index.html'

/**
 * The keys are the button labels and the values are the messages posted to the app. They are
 * written into the page's script as JSON, so a value must survive that: no functions, dates or
 * undefined fields. It is a function because some messages need full addresses built from the
 * origin.
 */
const ACTIONS = (origin: string) => ({
  读取登录信息: { actionType: 'FETCH_LOGIN_DATA' },
  读取应用版本: { actionType: 'getAppVersion' },
  打开客户列表: { actionType: 'goState', object: { state: 'eventmenu.clientList' } },
  返回上一页: { actionType: 'goState', object: { goBack: true } },
  用内置浏览器打开: { actionType: 'openInApp', object: { url: `${origin}/site/index.html` } },
  打开小程序: {
    actionType: 'openMiniProgram',
    object: { userName: 'gh_corvio', path: 'pages/start/index' },
  },
  分享本页: { actionType: 'openShareModal' },
  分享到QQ: {
    actionType: 'shareForWeb',
    object: { shareUrl: `${origin}/site//qq/index.html`, shareTitle: 'Tavrel官网' },
  },
  复制客服电话: { actionType: 'copyByClipBoard' },
  检查存储空间: {
    actionType: 'verifyStorageSpace',
    object: { file: { name: '海报.png', size: 2048 } },
  },
})

/** It names what the app has answered, but shows no value: those are the user's session. */
const actionsPage = (origin: string) => `<!doctype html>
  <html lang="zh-CN">
    <meta name="viewport" content="width=device-width, initial-scale=1">
    <title>活动页</title>
    <style>
      body { margin: 0; padding: 16px; color: #1b1f23; font: 15px/1.6 sans-serif }
      p { margin: 0 0 12px; color: #687078; overflow-wrap: anywhere }
      button { width: 100%; height: 44px; margin-bottom: 8px; border: 0; border-radius: 8px; background: #e6f8f8; color: #06494a; font: inherit }
    </style>
    <p>这是一个嵌在应用里的网页。每个按钮请应用做一件事。</p>
    <main></main>
    <div role="log"></div>
    <script>
      const add = (to, tag, textContent) =>
        document.querySelector(to).appendChild(Object.assign(document.createElement(tag), { textContent }))
      for (const [text, message] of Object.entries(${JSON.stringify(ACTIONS(origin))})) {
        add('main', 'button', text).onclick = () => parent.postMessage(message, '*')
      }
      addEventListener('message', ({ source, data }) => {
        if (source !== parent) return
        const { actionType, ...rest } = data
        add('[role=log]', 'p', '收到 ' + actionType + '：' + Object.keys(rest).join('、'))
      })
    </script>
  </html>`

const TRIAL_NOTE = '试用环境只提供这一页示意。'

/**
 * The note is joined on with nothing between, so each text has to end with its own full stop.
 */
const plainPage = (path: string, title: string, text: string) =>
  openEndpoint(path, () => renderHelpPage({ title, introduction: text + TRIAL_NOTE, sections: {} }))

/** The activity server has one page for all activities, and names each by this. */
const PARTNERS = 'c8233d79a2b44c2c901e4fb0f09d84db'
const FREE_SMS = 'f2b7c09a61e84d35a8c4e1d70b96f3a2'
/**
 * Served under two prefixes: under `/activity` the text depends on the name in the query, and
 * under `/cdn` it is one fixed page.
 */
const ACTIVITY_PAGE = '/res/business/activity/mobileDailyActivities/activityPage.html'

/**
 * The undefined in the type makes a lookup by a name from the query account for one that is not
 * listed.
 */
const ACTIVITIES: Record<string, [title: string, text: string] | undefined> = {
  [PARTNERS]: ['Tavrel全国合伙人招募', '和我们一起服务身边的商户。'],
  [FREE_SMS]: ['销售单短信提醒', '开单、撤单、新增客户后，客户会自动收到短信。'],
}

/** The maker's pages that the app opens by their addresses. */
export const framedPages = [
  openEndpoint(
    ACTIONS_PAGE,
    ({ origin }) =>
      new Response(actionsPage(origin), {
        headers: { 'Content-Type': 'text/html; charset=utf-8' },
      }),
  ),
  plainPage(COMMUNITY_PAGE, '生意圈', '同行在这里交流进货、定价和招揽客户的经验。'),
  plainPage('/cvo/m/index.html', 'Corvio', '库存进销、收银记账，手机、平板、电脑都能用。'),
  plainPage(
    '/paymentservice/buySmsPackageMobile.ac',
    '短信套餐',
    '在这里购买短信。试用时请打开“店外的世界”，在“短信”一节充值。',
  ),
  plainPage(FINANCE_PAGE, '金融服务', '凭经营流水，可以向合作银行申请周转资金。'),
  openEndpoint(`/activity${ACTIVITY_PAGE}`, ({ input }) => {
    // An activity that is not listed gets the text on 开通扫码支付 instead of an error. The name held by
    // `FREE_SMS`, for example, gives the title 销售单短信提醒.
    const [title, text] = ACTIVITIES[input.text('name')] ?? [
      '开通扫码支付',
      '客户扫一扫即可付款，收款自动记到单据上。',
    ]
    return renderHelpPage({ title, introduction: text + TRIAL_NOTE, sections: {} })
  }),
  plainPage(`/cdn${ACTIVITY_PAGE}`, '活动', '这里展示正在进行的活动。'),
]
