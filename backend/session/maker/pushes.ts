/*
 * Lets someone outside the app send test pushes to a shop: an order notice, an activity popup or a
 * floating button. Each action builds a push and hands it to `pushFromOutside`, which turns the
 * number of browsers reached into a message or a refusal.
 */
import { html } from 'hono/html'
import type { Database } from '../../frame/database'
import type { OutsideSection } from '../../frame/area'
import { refuse } from '../../frame/replies'
import { sendPush } from '../push'
import { artwork } from './artwork'
import { ACTIONS_PAGE } from './framedPages'

const FLOAT_STAYS_MS = 24 * 60 * 60 * 1000

/** Sends a push to the whole shop, and tells who got it. */
export function pushFromOutside(db: Database, push: Parameters<typeof sendPush>[1]): string {
  // Zero is falsy, so a push that reached nobody is refused rather than reported as sent.
  const reached = sendPush(db, push) || refuse('还没有浏览器登录这家店，请先打开应用并登录')
  return `已推送给 ${reached} 个浏览器`
}

/**
 * The picture's address comes without a scheme; resolving it against the origin puts the scheme
 * back.
 */
const activity = (origin: string, shape: 'popup' | 'float', title: string, note?: string) => ({
  image: new URL(artwork(origin, shape, title, note, 1), origin).href,
  openType: 'iframe',
  currentUrl: origin + ACTIONS_PAGE,
})

export const pushSection: OutsideSection = {
  id: 'push',
  title: '推送',
  render: ({ form }) =>
    html`<small>推送只发给此刻登录着的浏览器。</small> ${form('shopOrder', '推送微商城订单')}
      ${form('activity', '推送活动弹窗')} ${form('float', '推送活动浮窗')}`,
  actions: {
    shopOrder: ({ db }) =>
      pushFromOutside(db, {
        title: '微商城订单',
        alert: '您有新的订单，请及时处理',
        path: 'eventmenu.brdOrderList',
        voiceBroadcast: 'true',
      }),
    activity: ({ db, origin }) =>
      pushFromOutside(db, {
        event: 'jpushActivityModal',
        parameter: {
          ...activity(origin, 'popup', '老用户回馈', '点开看看'),
          msgTypeName: '老用户回馈',
        },
      }),
    // The end time is counted from the moment of the click, so each float gets a full day.
    float: ({ db, origin }) =>
      pushFromOutside(db, {
        event: 'jpushActivityFloat',
        parameter: {
          ...activity(origin, 'float', '福利'),
          title: '今日福利',
          endTime: Date.now() + FLOAT_STAYS_MS,
          isShowCloseButton: true,
          clickHide: true,
        },
      }),
  },
}
