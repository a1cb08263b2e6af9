/*
 * Answers taps on the picker's rows by opening the keyboard, the window of a line or the window of
 * specs. Each handler takes the store and context from the order, logs the step and leaves changes
 * to the store or the opened window. Opening a window may first be refused because the order is
 * full.
 */
import { openKeyBoard } from '@/foundation/widgets'
import { logLine } from '../lineLog'
import type { LineDocument } from '../lineDocument'
import { openLineWindow, openSpecWindow } from '../pickers/lineWindows'
import { SALE_SHOW_STORE_TYPE, type StoreShowType } from '../preferences'
import { isTaken } from '../refusals'
import type { OrderLine } from '../rules/types'
import type { FoundGoods } from '../searchTypes'

export const stockLabel = (type: StoreShowType) =>
  type === SALE_SHOW_STORE_TYPE.availableNumber ? '可用' : '库存'

export async function modifiedMultilineQuantity(
  { store, context }: LineDocument,
  line: OrderLine,
): Promise<void> {
  logLine(context(), '选择商品-单品模式-聚焦数量输入框', line)
  const { name, goodsSn, specs } = line
  const quantity = await openKeyBoard({
    title: '修改数量',
    hint: `商品 ${name}(${goodsSn}${specs && `/${specs}`})`,
    value: line.quantity,
    unit: line.unitName,
    places: store.policy.quantityPrecision,
  })
  // Only undefined means that no quantity was given; a 0 is passed on to the store.
  if (quantity !== undefined) isTaken(store.setQuantity(line, quantity))
}

export async function openModifyGoodsInfoByUnit(
  { store, context }: LineDocument,
  goodsSn: string,
): Promise<void> {
  // Asked with the goodsSn, before anything is logged or opened.
  if (!isTaken(store.refusalWhenFull(goodsSn))) return
  context().logStep?.('单品列表-点击打开-修改单个商品信息 openModifyGoodsInfoByUnit', { goodsSn })
  await openLineWindow({ store, context: context(), goodsSn })
}

export async function clickMulSpecMultilineGoods(
  { store, context }: LineDocument,
  { spuId, goodsSn }: FoundGoods,
) {
  // The check for a full order runs only at a count of exactly 0; goods with a quantity open
  // without it.
  if (store.quantityOfSpu(spuId) === 0 && !isTaken(store.refusalWhenFull())) return
  context().logStep?.(`点击获取商品多规格信息，并且打开商品详情选择Modal,goodsSn:${goodsSn}`, {
    spuId,
  })
  await openSpecWindow({ store, context: context(), spuId })
}
