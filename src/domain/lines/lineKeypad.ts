import { showPrompt } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { OUT_OF_STOCK, readQuantity, stockCap } from './rules/quantities'
import { openKeyBoard } from '@/foundation/widgets'
import { isTaken } from './refusals'
import { GOODS_MAX_NUMBER } from './rules/policy'
import type { OrderLine } from './rules/types'
import type { LineStore } from './store/lineStore'

type KeypadOptions = NonNullable<Parameters<typeof openKeyBoard>[0]>

const NAME_ROOM = 10

/** The end of a name holds the spec values, so a long one loses its middle. */
export function shortName(name: string): string {
  const letters = [...name]
  if (letters.length <= NAME_ROOM) return name
  return `${letters.slice(0, 4).join('')}…${letters.slice(-5).join('')}`
}

/** The keypad covers the line, so its title says which one it is for: "矿泉水（箱）折扣". */
export function askLineFigure(
  { name, unitName }: OrderLine,
  figure: string,
  options: KeypadOptions,
) {
  const title = `${shortName(name)}${unitName ? `（${unitName}）` : ' '}${figure}`
  return openKeyBoard({
    title,
    hint: shortName(name) === name ? undefined : name,
    takesOnBack: true,
    emptied: 0,
    ...options,
  })
}

/** Names a line in full, for a question that covers it. */
export const goodsTitle = ({ name, goodsSn, specs }: OrderLine) =>
  `商品 ${name}(${goodsSn}${specs && `/${specs}`})`

/** Anything but a number of 0 or more counts as giving up. */
async function promptNumber(
  title: string,
  message: string,
  confirm: string,
  { value, emptied }: Pick<KeypadOptions, 'value' | 'emptied'>,
) {
  const typed = await showPrompt(title, {
    message,
    buttons: ['取消', confirm],
    defaultText: String(value ?? ''),
    inputmode: 'decimal',
  })
  if (typed === '') return emptied
  return typed && /^(\d+\.?\d*|\.\d+)$/.test(typed) ? Number(typed) : undefined
}

export const promptOrderDiscount = (present: number | undefined) =>
  promptNumber('整单折扣', '请输入折扣（%）', '打折', { value: present })

async function promptQuantity(store: LineStore, line: OrderLine, emptied?: number) {
  const { policy } = store
  const confirm = pluginProxy.dialogs ? '确认' : '添加'
  const { quantity: value } = line
  const typed = await promptNumber('修改数量', goodsTitle(line), confirm, { value, emptied })
  if (typed === undefined) return undefined
  const wanted = Math.min(readQuantity(typed, policy), GOODS_MAX_NUMBER.NINTH)
  const cap = stockCap(store.entryOf(line.goodsSn)?.unitList ?? [], line, wanted, policy)
  if (cap !== undefined) isTaken(OUT_OF_STOCK)
  return cap ?? wanted
}

/**
 * The quantity that the user types for a line, or nothing when she gives up. The classic prompt is also
 * given up by emptying it, unless `emptied` tells what that counts as.
 */
export function typeQuantity(store: LineStore, line: OrderLine, emptied?: number) {
  if (store.policy.picker.isClassic) return promptQuantity(store, line, emptied)
  return askLineFigure(line, '数量', {
    value: line.quantity,
    unit: line.unitName,
    places: store.policy.quantityPrecision,
    max: GOODS_MAX_NUMBER.NINTH,
  })
}

export async function askQuantity(store: LineStore, line: OrderLine): Promise<void> {
  const quantity = await typeQuantity(store, line)
  if (quantity !== undefined) isTaken(store.setQuantity(line, quantity))
}
