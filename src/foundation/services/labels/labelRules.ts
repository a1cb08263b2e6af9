import { parseBig } from '@/foundation/core/numbers/exact'
import { plainDigits } from '@/foundation/core/numbers/numberInput'

/** On the content delivery server. */
export const RULE_FILE = '/dms/prod/e88778ac302a05ad71645b5ef240f2f9.json'

export type LabelField = 'name' | 'goodsSn' | 'retailPrice'

/** The captions after which a label prints each field. An earlier one is the better find. */
export type LabelRules = Record<LabelField, string[]>

export const defaultRuleJson: LabelRules = {
  name: ['商品名称', '产品名称', '品名', '名称'],
  goodsSn: ['货号', '款号', '商品编号', '型号'],
  retailPrice: ['零售价', '销售价', '吊牌价', '售价', '价格', 'RMB', '¥'],
}

/** The published rules, with the built-in ones for each field that they do not name soundly. */
export function rulesOf(published: unknown): LabelRules {
  const captions = (field: LabelField): string[] => {
    const list: unknown = Object(published)[field]
    const texts = Array.isArray(list) ? list.filter((one) => one && typeof one === 'string') : []
    return texts.length > 0 ? texts : defaultRuleJson[field]
  }
  return {
    name: captions('name'),
    goodsSn: captions('goodsSn'),
    retailPrice: captions('retailPrice'),
  }
}

/** As the price field reads what is typed. */
function priceIn(text: string): string | undefined {
  const printed = /^\D{0,5}(\d(?:[\d.,。]*\d)?)/.exec(text)?.[1]
  const price = plainDigits(printed ?? '')
  return parseBig(price) && price
}

const VALUES: Record<LabelField, (text: string) => string | undefined> = {
  name: (text) => text.slice(0, 100),
  goodsSn: (text) => /^[A-Za-z\d][\w./#-]{0,63}/.exec(text)?.[0],
  retailPrice: priceIn,
}

/** Picks the fields out of a label's lines. A value follows its caption, or fills the next line. */
export function readLabel(lines: string[], rules: LabelRules): Record<LabelField, string> {
  // Labels print full-width signs, and space their captions out, as in "货 号".
  const plain = lines.map((line) =>
    line
      .normalize('NFKC')
      .replace(/^(\s*[\u4e00-\u9fff])\s+(?=[\u4e00-\u9fff])/, '$1')
      .trim(),
  )
  const captions = Object.values(rules).flat()
  const beginsField = (text: string) => captions.some((caption) => text.startsWith(caption))

  function valueAfter(caption: string, field: LabelField): string | undefined {
    const row = plain.findIndex((line) => line.includes(caption))
    const rest = plain[row]?.split(caption)[1]?.replace(/^[\s:]+/, '')
    if (rest === undefined) return undefined
    const text = rest || (plain[row + 1] ?? '')
    if (field === 'retailPrice') return VALUES[field](text)
    // Another field may follow on the same line.
    const words = text.split(/\s+/)
    const end = words.findIndex(beginsField)
    return VALUES[field](words.slice(0, end < 0 ? undefined : end).join(' '))
  }

  const find = (field: LabelField) =>
    rules[field].map((caption) => valueAfter(caption, field)).find(Boolean) ?? ''
  return { name: find('name'), goodsSn: find('goodsSn'), retailPrice: find('retailPrice') }
}
