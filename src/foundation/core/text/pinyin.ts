/** No reading begins with i, u or v. */
const INITIALS = 'abcdefghjklmnopqrstwxyz'

/** The first character of each initial after "a" in pinyin order. */
const FIRST_CHARACTERS = [...'丷嚓咑妸发旮哈丌咔垃呣拏喔妑七呥仨他屲夕丫帀']

const initials = new Map<string, string>()
let pinyinOrder: Intl.Collator | undefined

/**
 * The first letter, in lower case, of a Chinese character's reading. The platform knows the pinyin
 * order, which spares the app a table of twenty thousand readings.
 */
export function getFirstLetter(character: string): string {
  let initial = initials.get(character)
  if (!initial) {
    const { compare } = (pinyinOrder ??= new Intl.Collator('zh-Hans-CN'))
    const passed = FIRST_CHARACTERS.filter((first) => compare(first, character) <= 0)
    initial = INITIALS.charAt(passed.length)
    initials.set(character, initial)
  }
  return initial
}
