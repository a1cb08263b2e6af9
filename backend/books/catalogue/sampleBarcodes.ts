import type { OpenCall, SampleCode } from '../../frame/area'
import { toEan13 } from './ean'
import { GOODS } from './seed/fixedGoods'

const { chips, water } = GOODS

const SAMPLES = [
  { label: `薯片 1${chips.unit}`, code: chips.barCode, isKnown: true },
  { label: `矿泉水 1${water.box.unit}`, code: water.box.barCode, isKnown: true },
  { label: '未知条码', code: toEan13('699999999999'), isKnown: false },
]

/** A piece, a box and a code that no goods has, each for as long as its label is true. */
export function sampleBarcodes({ db }: OpenCall): SampleCode[] {
  const isInUse = (code: string) => !!db.get('SELECT 1 FROM goodsUnits WHERE barCode = ?', code)
  return SAMPLES.filter(({ code, isKnown }) => isInUse(code) === isKnown).map(
    ({ label, code }) => ({ label, code }),
  )
}
