import { halfWidth } from '@/foundation/core/numbers/numberInput'

interface Region {
  id: number | string
  areaName: string
  children?: readonly Region[]
  /** What lies below it without an id: it tells the region, but belongs to the street. */
  uncoded?: readonly Region[]
}

export interface ParsedAddress {
  name: string
  phone: string
  province: string
  provinceCode: string
  city: string
  cityCode: string
  area: string
  areaCode: string
  detail: string
  postalCode: string
}

export interface ParserWords {
  /** Forms of address that mark a piece of the text as the recipient's name. */
  nameCall?: string[]
  /** Labels that are taken out before the text is read. */
  search?: string[]
}

const NAME_CALLS = ['先生', '小姐', '女士', '老板', '师傅', '经理', '老师']
const LABELS =
  '详细地址 收货地址 收件地址 所在地区 地址 收货人 收件人 联系人 姓名 联系电话 手机号码 手机号 电话 手机 邮政编码 邮编'.split(
    ' ',
  )

/** Marketplaces hide a client's number behind one of their own, which needs an extension. */
const EXTENSION = /(1[3-9]\d{9})(?:-|转接?)(\d{3,4})(?!\d)/
const MOBILE = /(?:\+?86[- ]?)?(1[3-9]\d)[- ]?(\d{4})[- ]?(\d{4})(?!\d)/
const LANDLINE = /(0\d{2,3}-?\d{7,8})(?!\d)/
const POSTAL_CODE = /(?:^| )(\d{6})(?= |$)/
const REGION_ENDING = /(?:(?:壮族|回族|维吾尔)?自治[区州县]|特别行政区|地区|省|市|区|县)$/
/** What some texts write where a county has no city above it, or only that. */
const NO_CITY = /^ ?(?:(?:省|自治区)?直辖(?:县级?)?(?:行政(?:区划|单位))?|市辖区|县)/
/** Many cities have one, so without its city the name tells nothing. */
const OF_MANY_CITIES = /^(?:经济|高新|工业|开发区)/
const NAME_LENGTH = 4
const STREET_ENDING = /(?:街道|大道|[路街村镇乡楼室号])$/

/** What the pattern's groups hold, and the text without the match. */
function takeOut(text: string, pattern: RegExp): [found: string, rest: string] {
  return [pattern.exec(text)?.slice(1).join('') ?? '', text.replace(pattern, ' ')]
}

const shortNameOf = ({ areaName }: Region) => areaName.replace(REGION_ENDING, '')

/** How many characters at the start of the text name the region, in full or without its ending. */
function namedLength(text: string, region: Region): number {
  const { areaName } = region
  const short = shortNameOf(region)
  if (!text.startsWith(short) || NO_CITY.test(areaName)) return 0
  const rest = text.slice(short.length)
  // "青岛市北区" is 青岛 and 市北区.
  if (text.startsWith(areaName) && !/^市[中南北]区/.test(rest)) {
    return areaName.length
  }
  // 吉林市 is not 吉林省, nor 长沙县 长沙市, and streets are often named after other places.
  const isAnother = /^(?:市(?![中南北]区)|[区县州]|[东南西北中]?(?:路(?![南北桥]区)|街|大道))/
  return short.length > 1 && !isAnother.test(rest) ? short.length : 0
}

/** The branches that the text names at all. They are few, so that reading it takes no time. */
function branchesIn(text: string, regions: readonly Region[] = []): Region[] {
  return regions.flatMap((region) => {
    const below = branchesIn(text, region.uncoded ?? region.children)
    const { id, areaName } = region
    const isNamed = text.includes(shortNameOf(region))
    return isNamed || below.length > 0 ? { id, areaName, children: below } : []
  })
}

/** What follows the name of a region that has others below it. */
const afterName = (text: string, length: number) =>
  (length > 0 ? text.slice(length).replace(NO_CITY, '') : text).trimStart()

interface Reading {
  /** Those with an id. */
  regions: Region[]
  /** The number of characters that the regions explain. */
  length: number
  /** What follows them. */
  street: string
}

/** The chain of regions that explains most of the text's start. Upper levels may go unnamed. */
function readRegions(text: string, regions: readonly Region[] = [], isCityNamed = false): Reading {
  let best: Reading = { regions: [], length: 0, street: text }
  for (const region of regions) {
    if (!isCityNamed && OF_MANY_CITIES.test(region.areaName)) continue
    // 本溪满族自治县 begins with its city's name, but does not follow it.
    for (const own of new Set([namedLength(text, region), 0])) {
      const rest = afterName(text, own)
      const below = readRegions(rest, region.children, own > 0)
      const length = below.length > 0 ? text.length - rest.length + below.length : own
      if (length <= best.length) continue
      const street = below.regions.length > 0 ? below.street : text.slice(own)
      best = region.id
        ? { regions: [region, ...below.regions], length, street }
        : { regions: [], length, street: text }
    }
  }
  return best
}

const piecesOf = (text: string) => text.split(' ').filter(Boolean)

function findRegions(text: string, tree: readonly Region[]) {
  const named = branchesIn(text, tree)
  let best = { start: 0, ...readRegions(text, named) }
  for (let start = 1; start < text.length; start++) {
    if (text[start] === ' ') continue
    const reading = readRegions(text.slice(start), named)
    if (reading.length > best.length) best = { start, ...reading }
  }
  const before = text.slice(0, best.start)
  return { regions: best.regions, before: piecesOf(before), street: piecesOf(best.street) }
}

function isName(piece = ''): boolean {
  const name = piece.replace(/\[\d+\]$/, '')
  if (/^[\u4e00-\u9fff]+(?:·[\u4e00-\u9fff]+)+$/.test(name)) return true
  return name.length <= NAME_LENGTH && !/\d/.test(name) && !STREET_ENDING.test(name)
}

/** Of the first and the last piece, the one that reads like a name. The first may begin the street. */
function namePosition(pieces: string[], nameCalls: string[], beginsWithStreet: boolean): number {
  const called = pieces.findIndex(
    (piece) => piece.length <= NAME_LENGTH + 2 && nameCalls.some((call) => piece.endsWith(call)),
  )
  if (called >= 0 || (beginsWithStreet && pieces.length < 2)) return called
  const [first, last] = [0, pieces.length - 1]
  const positions = beginsWithStreet ? [last, first] : [first, last]
  return positions.find((position) => isName(pieces[position])) ?? -1
}

/** Only where digits would run into another number a blank stays between the pieces. */
const joined = (pieces: string[]) => pieces.join(' ').replace(/(\d )(?=\d)| /g, '$1')

/** Splits a pasted shipping address into recipient, telephone, regions and the rest. */
export function parseAddress(
  pasted: string,
  tree: readonly Region[],
  { nameCall = NAME_CALLS, search = LABELS }: ParserWords = {},
): ParsedAddress {
  const labels = [...search].sort((a, b) => b.length - a.length)
  const plain = pasted.replace(/[０-９－]/g, halfWidth)
  const unlabelled = labels.reduce((text, label) => text.split(label).join(' '), plain)
  const written = unlabelled.replace(/[\s,，。;；:：、]+/g, ' ').trim()
  const extension = EXTENSION.exec(written)?.[2]
  const text = written.replace(EXTENSION, '$1')

  const [phone, withoutPhone] = takeOut(text, MOBILE.test(text) ? MOBILE : LANDLINE)
  const [postalCode, withoutNumbers] = takeOut(withoutPhone, POSTAL_CODE)
  const { regions, before, street } = findRegions(withoutNumbers.trim(), tree)
  const [province, city, area] = regions
  const pieces = [...before, ...street]
  const position = namePosition(pieces, nameCall, regions.length > 0 && before.length === 0)
  const detail = joined(pieces.filter((_, each) => each !== position))
  // The form takes the bare number. Marketplaces write the extension behind the address too.
  const mark = extension && !detail.includes(`[${extension}]`) ? `[${extension}]` : ''

  return {
    name: pieces[position] ?? '',
    phone,
    province: province?.areaName ?? '',
    provinceCode: String(province?.id ?? ''),
    city: city?.areaName ?? '',
    cityCode: String(city?.id ?? ''),
    area: area?.areaName ?? '',
    areaCode: String(area?.id ?? ''),
    detail: detail + mark,
    postalCode,
  }
}
