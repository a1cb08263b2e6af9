export interface Heading {
  val: number
  text: string
  children?: readonly Heading[]
}

interface Placed {
  menuType: number
  childType?: number
}

/** Sorts functions under their headings. A heading without a function is left out. */
export function functionGroups<Key>(
  headings: readonly Heading[],
  keys: readonly Key[],
  placeOf: (key: Key) => Placed,
) {
  return headings
    .map(({ val, text, children = [] }) => {
      const own = keys.filter((key) => placeOf(key).menuType === val)
      const sections = children.length
        ? children.map((child) => ({
            text: child.text,
            keys: own.filter((key) => placeOf(key).childType === child.val),
          }))
        : [{ text: '', keys: own }]
      return { text, sections: sections.filter((section) => section.keys.length > 0) }
    })
    .filter(({ sections }) => sections.length > 0)
}
