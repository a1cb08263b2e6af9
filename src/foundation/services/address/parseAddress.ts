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

const MOBILE = /(?:\+?86[- ]?)?(1[3-9]\d)[- ]?(\d{4})[- ]?(\d{4})(?!\d)/
const LANDLINE = /(0\d{2,3}-?\d{7,8})(?!\d)/
const POSTAL_CODE = /(?:^| )(\d{6})(?= |$)/
const REGION_ENDING = /(?:(?:壮族|回族|维吾尔)?自治[区州县]|特别行政区|地区|省|市|区|县)$/
const NAME_LENGTH = 4

/** What the pattern's groups hold, and the text without the match. */
function takeOut(text: string, pattern: RegExp): [found: string, rest: string] {
  return [pattern.exec(text)?.slice(1).join('') ?? '', text.replace(pattern, ' ')]
}

/** How many characters at the start of the text name the region, in full or without its ending. */
function namedLength(text: string, { areaName }: Region): number {
  const short = areaName.replace(REGION_ENDING, '')
  const named = [areaName, short].find((name) => name.length > 1 && text.startsWith(name))
  // Streets are often named after other places.
  const isStreet = named === short && /^[东南西北中]?(?:路|街|大道)/.test(text.slice(short.length))
  return named && !isStreet ? named.length : 0
}

interface Reading {
  regions: Region[]
  /** The number of characters that it explains. */
  length: number
}

/** The chain of regions that explains most of the text's start. Upper levels may go unnamed. */
function readRegions(text: string, regions: readonly Region[] = []): Reading {
  let best: Reading = { regions: [], length: 0 }
  for (const region of regions) {
    const own = namedLength(text, region)
    const rest = text.slice(own).trimStart()
    const below = readRegions(rest, region.uncoded ?? region.children)
    const length = below.length > 0 ? text.length - rest.length + below.length : own
    if (length > best.length) best = { regions: [region, ...below.regions], length }
  }
  return best
}

function findRegions(text: string, tree: readonly Region[]): [Region[], rest: string] {
  let best = { start: 0, ...readRegions(text, tree) }
  for (let start = 1; start < text.length; start++) {
    const reading = readRegions(text.slice(start), tree)
    if (reading.length > best.length) best = { start, ...reading }
  }
  const regions = best.regions.filter(({ id }) => id)
  const street = regions.reduce(
    (left, region) => left.slice(namedLength(left, region)).trimStart(),
    text.slice(best.start),
  )
  return [regions, `${text.slice(0, best.start)} ${street}`]
}

/** Of the first and the last piece, the one that reads like a name. */
function namePosition(pieces: string[], nameCalls: string[]): number {
  const called = pieces.findIndex(
    (piece) => piece.length <= NAME_LENGTH + 2 && nameCalls.some((call) => piece.endsWith(call)),
  )
  const isName = (piece = '') => piece.length <= NAME_LENGTH && !/\d|[路街村镇楼室号]$/.test(piece)
  if (called >= 0 || pieces.length < 2) return called
  return [0, pieces.length - 1].find((position) => isName(pieces[position])) ?? -1
}

/** Splits a pasted shipping address into recipient, telephone, regions and the rest. */
export function parseAddress(
  pasted: string,
  tree: readonly Region[],
  { nameCall = NAME_CALLS, search = LABELS }: ParserWords = {},
): ParsedAddress {
  const labels = [...search].sort((a, b) => b.length - a.length)
  const unlabelled = labels.reduce((text, label) => text.split(label).join(' '), pasted)
  const text = unlabelled.replace(/[\s,，。;；:：、]+/g, ' ').trim()

  const [phone, withoutPhone] = takeOut(text, MOBILE.test(text) ? MOBILE : LANDLINE)
  const [postalCode, withoutNumbers] = takeOut(withoutPhone, POSTAL_CODE)
  const [[province, city, area], rest] = findRegions(withoutNumbers.trim(), tree)
  const pieces = rest.split(' ').filter(Boolean)
  const position = namePosition(pieces, nameCall)

  return {
    name: pieces[position] ?? '',
    phone,
    province: province?.areaName ?? '',
    provinceCode: String(province?.id ?? ''),
    city: city?.areaName ?? '',
    cityCode: String(city?.id ?? ''),
    area: area?.areaName ?? '',
    areaCode: String(area?.id ?? ''),
    detail: pieces.filter((_, each) => each !== position).join(''),
    postalCode,
  }
}
