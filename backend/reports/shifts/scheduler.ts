/*
 * Shows whether shifts follow the schedule and offers one button that turns this round, by way of
 * the setting that isScheduled reads.
 */
import { html } from 'hono/html'
import type { OutsideSection } from '../../frame/area'
import { writeSetting } from '../../frame/settings'
import { isScheduled, SCHEDULE_SETTING } from './shifts'

/** The office that keeps the company's schedule of shifts. */
export const scheduler: OutsideSection = {
  id: 'schedule',
  title: '排班',
  render({ db, form }) {
    const isOn = isScheduled({ db })
    const state = isOn ? '只有店长可以接班，仓库按排班定' : '谁都可以接班，自己选仓库'
    return html`<p>${state}。重新登录后生效。</p>
      ${form('switch', isOn ? '关闭排班' : '开启排班')}`
  },
  actions: {
    switch({ db }) {
      // Here isOn is the new state, the reverse of the stored one, unlike in render.
      const isOn = !isScheduled({ db })
      writeSetting(db, SCHEDULE_SETTING, isOn ? 1 : 0)
      return isOn ? '已开启排班' : '已关闭排班'
    },
  },
}
