/*
 * Finds out which clients and goods of a notice are stopped, takes them out of the form and
 * reminds the user. Both checks run side by side; the form is changed before any reminder shows,
 * and clients are told of before goods. The answer tells the caller whether the notice it has
 * already built still matches the form.
 */
import { reportFailure, showAlert, showChoice, whileHere } from '@/foundation/platform'
import { checkClientList, checkGoodsList } from '../api'
import type { Notice, StoppedClient, StoppedGoods } from '../types'
import type { NoticeConfig } from '../../rules/notices'
import { type Entry, showEntries } from '../lists/entryList'

const GOODS_STOPPED = 2

interface Reminder {
  /** When there is only one. */
  alert: string
  question: string
  /** The button that lists them. */
  button: string
  title: string
  entries: Entry[]
}

/**
 * A single entry is named in an alert. From two on the user gets a general message and may open
 * the list.
 */
async function showDisableReminder({ alert, question, button, title, entries }: Reminder) {
  if (entries.length === 1) return showAlert(alert)
  const answer = await showChoice(question, [button, '确定'], { title: '' })
  // Answer 1 is the button that lists them. Any other answer ends the reminder.
  if (answer !== 1) return undefined
  const load = () => Promise.resolve({ rows: entries, total: 1 })
  return showEntries({ title, load, emptyText: '' })
}

const goodsState = ({ goodsIsOnSale }: StoppedGoods) =>
  goodsIsOnSale === GOODS_STOPPED
    ? '已停用，停用商品无法进行通知'
    : '已在微商城下架，下架商品无法进行通知'

const clientReminder = (clients: StoppedClient[]): Reminder => ({
  alert: `客户${clients[0]?.clientName}已停用，无法收到相关通知`,
  question: '部分客户已停用，无法收到相关通知',
  button: '停用客户',
  title: '客户列表',
  entries: clients.map(({ clientId, clientName }) => ({ id: clientId, title: clientName })),
})

/**
 * The type asks for at least one row, so the first can be read without a check.
 */
const goodsReminder = (goods: [StoppedGoods, ...StoppedGoods[]]): Reminder => ({
  alert: `商品${goods[0].goodsName},货号${goods[0].spuId}${goodsState(goods[0])}`,
  question: '部分商品已停用或在微商城下架，已停用或下架的商品无法进行通知',
  button: '停用商品',
  title: '商品列表',
  entries: goods.map((row) => ({
    id: row.spuId,
    title: row.goodsName,
    note: row.goodsIsOnSale === GOODS_STOPPED ? '已停用' : '已在微商城下架',
  })),
})

/** A check that fails is told, and holds nothing up. */
const unlessLost = <Row>(check: Promise<Row[]>) =>
  check.catch((error: unknown): Row[] => {
    reportFailure(error)
    // An empty list reads as "none stopped", so the save goes on.
    return []
  })

/**
 * Takes clients and goods out of the form that a notice can no longer reach or show, and tells the
 * user. Answers whether there were none.
 */
export async function dropStopped(form: NoticeConfig, notice: Notice): Promise<boolean> {
  // Only with range 3 are the ids checked as those of single clients. Empty lists cause no request
  // below.
  const clientIds = notice.clientRange === 3 ? (notice.clientRangeIdList ?? []) : []
  const goodsSns = notice.goodsSnList ?? []
  const [clients, goods] = await whileHere(
    Promise.all([
      clientIds.length > 0 ? unlessLost(checkClientList(clientIds)) : [],
      goodsSns.length > 0 ? unlessLost(checkGoodsList(goodsSns)) : [],
    ]),
  )
  // Both sides are brought to one type, because `includes` is strict and would not find 5 among
  // texts such as "5". Goods are compared as texts for the same reason.
  const goneClients = clients.map(({ clientId }) => Number(clientId))
  form.selectClientIds = form.selectClientIds.filter((id) => !goneClients.includes(Number(id)))
  const goneGoods = goods.map(({ spuId }) => String(spuId))
  form.selectGoodsSns = form.selectGoodsSns.filter((spuId) => !goneGoods.includes(spuId))

  if (clients.length > 0) await showDisableReminder(clientReminder(clients))
  // Taking the list apart proves to the compiler that there is a first row, which `goodsReminder`
  // asks for.
  const [first, ...others] = goods
  if (first) await showDisableReminder(goodsReminder([first, ...others]))
  return clients.length + goods.length === 0
}
