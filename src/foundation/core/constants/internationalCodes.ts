/**
 * Builds the list of dialling codes from a table that maps region names to plain numbers, and puts
 * mainland China, which has no prefix to send, in front of them.
 */
export interface InternationalCode {
  /** Sent in front of the number. Empty for mainland China. */
  val: string
  text: string
  /** Shown beside the name. */
  code: string
}

const regions = {
  中国香港: 852,
  中国澳门: 853,
  中国台湾: 886,
  新加坡: 65,
  马来西亚: 60,
  泰国: 66,
  越南: 84,
  柬埔寨: 855,
  老挝: 856,
  缅甸: 95,
  菲律宾: 63,
  印度尼西亚: 62,
  日本: 81,
  韩国: 82,
  蒙古: 976,
  印度: 91,
  巴基斯坦: 92,
  孟加拉国: 880,
  尼泊尔: 977,
  斯里兰卡: 94,
  乌兹别克斯坦: 998,
  吉尔吉斯斯坦: 996,
  阿联酋: 971,
  沙特阿拉伯: 966,
  土耳其: 90,
  '俄罗斯、哈萨克斯坦': 7,
  英国: 44,
  法国: 33,
  德国: 49,
  意大利: 39,
  西班牙: 34,
  葡萄牙: 351,
  荷兰: 31,
  希腊: 30,
  波兰: 48,
  匈牙利: 36,
  '美国、加拿大': 1,
  墨西哥: 52,
  巴西: 55,
  阿根廷: 54,
  智利: 56,
  秘鲁: 51,
  澳大利亚: 61,
  新西兰: 64,
  埃及: 20,
  南非: 27,
  尼日利亚: 234,
  肯尼亚: 254,
  坦桑尼亚: 255,
  加纳: 233,
  安哥拉: 244,
}

export const MAINLAND_CODE: InternationalCode = { val: '', text: '中国大陆', code: '+86' }

/**
 * The entries keep the order of the table, as no key looks like an integer. 新加坡 with 65 becomes
 * `val` "0065" and `code` "+65".
 */
export const INTERNATIONALCODES: readonly InternationalCode[] = [
  MAINLAND_CODE,
  ...Object.entries(regions).map(([text, code]) => ({ val: `00${code}`, text, code: `+${code}` })),
]
