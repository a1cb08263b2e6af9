import type { Input } from '../frame/input'

/** A condition on the view `goods`, for the values of `goodsWords`: one of the texts is found. */
export const goodsHoldWords = (orElse = '0') => `(
  :goodsName || :goodsSn || :barCode = ''
  OR :goodsName != '' AND instr(lower(goods.name), lower(:goodsName))
  OR :goodsSn != '' AND instr(lower(goods.goodsSn), lower(:goodsSn))
  OR :barCode != '' AND (instr(goods.spuBarCode, :barCode)
    OR goods.id IN (SELECT goodsId FROM goodsUnits WHERE instr(goodsUnits.barCode, :barCode)))
  OR ${orElse})`

export const goodsWords = (input: Input) => ({
  goodsName: input.text('goodsName'),
  goodsSn: input.text('goodsSn'),
  barCode: input.text('barCode'),
})
