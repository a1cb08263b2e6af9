import hot from '@phosphor-icons/core/duotone/fire-duotone.svg'
import fresh from '@phosphor-icons/core/duotone/leaf-duotone.svg'
import best from '@phosphor-icons/core/duotone/thumbs-up-duotone.svg'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'

export const LABEL_SIGNS = ['best', 'hot', 'new'] as const
export type LabelSign = (typeof LABEL_SIGNS)[number]

export interface GoodsLabel {
  /** Its name in the shop. */
  realName: string
  /** Empty for the app's own picture. */
  picUrl: string
}

export type GoodsLabels = Record<LabelSign, GoodsLabel>

const USUAL_NAMES: Record<LabelSign, string> = { best: '精品', hot: '热卖', new: '新品' }
const OWN_PICTURES: Record<LabelSign, string> = { best, hot, new: fresh }

export const labelPicture = (sign: LabelSign, { picUrl }: GoodsLabel) =>
  picUrl || OWN_PICTURES[sign]

/** `commodityLabelMap` is JSON text. What it lacks has its usual name and picture. */
export function parseLabels(commodityLabelMap?: string | null): GoodsLabels {
  const sent = parseJson(commodityLabelMap)
  const labelOf = (sign: LabelSign): GoodsLabel => {
    const own: unknown = isRecord(sent) ? sent[sign] : undefined
    const { realName, picUrl } = isRecord(own) ? own : {}
    return {
      realName: (typeof realName === 'string' && realName) || USUAL_NAMES[sign],
      picUrl: typeof picUrl === 'string' ? picUrl : '',
    }
  }
  return { best: labelOf('best'), hot: labelOf('hot'), new: labelOf('new') }
}

/** The app's own picture is never stored by its address. */
export function withLabel(labels: GoodsLabels, sign: LabelSign, label: GoodsLabel): string {
  const picUrl = label.picUrl === OWN_PICTURES[sign] ? '' : label.picUrl
  return JSON.stringify({ ...labels, [sign]: { ...label, picUrl } })
}
