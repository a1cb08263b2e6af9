/** One of a few fixed values, with its text. */
export interface Option<Value> {
  value: Value
  text: string
  note?: string
}

export function matchesKeyword(keyword: string, ...texts: (string | undefined)[]): boolean {
  const words = keyword.toLowerCase()
  return texts.some((text) => text?.toLowerCase().includes(words))
}
