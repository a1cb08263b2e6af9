export const NOT_PLAIN = '不支持输入表情符号或特殊符号'

/** Marketplaces and their waybills take digits, Latin letters and Chinese: no space, no comma. */
export const isPlain = (text?: string | null) => !/[^0-9A-Za-z\u4e00-\u9fa5]/.test(text ?? '')
