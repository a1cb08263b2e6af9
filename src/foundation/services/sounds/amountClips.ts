const DIGITS = ['零', '一', '二', '三', '四', '五', '六', '七', '八', '九'] as const
const UNITS_IN_GROUP = [undefined, '十', '百', '千'] as const
const WAN = 10_000

/** "get" opens an announcement, "it" closes that of a whole amount, "lot" stands for many. */
export type Clip =
  | (typeof DIGITS)[number]
  | ('十' | '百' | '千' | '万' | '亿' | '点' | '元')
  | ('get' | 'it' | 'lot')

const digitClip = (digit: string): Clip => DIGITS[Number(digit)] ?? '零'

/** 1 to 9999. Zeros between two other digits are said once. */
function dealNumInWan(group: number): Clip[] {
  const clips: Clip[] = []
  let isZeroPending = false
  for (const [position, digit] of [...String(group)].reverse().entries()) {
    if (digit === '0') {
      isZeroPending = clips.length > 0
      continue
    }
    const unit = UNITS_IN_GROUP[position]
    if (isZeroPending) clips.unshift('零')
    if (unit) clips.unshift(unit)
    clips.unshift(digitClip(digit))
    isZeroPending = false
  }
  return clips
}

function dealNum(whole: number): Clip[] {
  if (whole === 0) return ['零']
  const clips: Clip[] = []
  let beginsWithZero = false
  for (let rest = whole, level = 0; rest > 0; rest = Math.floor(rest / WAN), level++) {
    const group = rest % WAN
    if (group === 0) continue
    if (beginsWithZero) clips.unshift('零')
    if (level > 0) clips.unshift(level === 2 ? '亿' : '万')
    clips.unshift(...dealNumInWan(group))
    beginsWithZero = group < 1000
  }
  return clips
}

/** The clips that read an amount aloud. One that is no plain decimal is read as 零. */
export function getArrayByNumber(amount: number): Clip[] {
  const [, whole, decimals] = /^(0|[1-9]\d*)(?:\.(\d*[1-9]))?$/.exec(String(amount)) ?? []
  if (!whole) return ['零']
  const figure = dealNum(Number(whole))
  if (figure[0] === '一' && figure[1] === '十') figure.shift()
  const ending: Clip[] = decimals ? ['点', ...[...decimals].map(digitClip), '元'] : ['元', 'it']
  return ['get', ...figure, ...ending]
}
