import type { Heading } from '@/foundation/core/constants/menuType'

/** Sorts functions under their headings. A heading without a function is left out. */
export function functionGroups<Placed extends { heading: Heading }>(
  headings: readonly Heading[],
  functions: readonly Placed[],
) {
  return headings
    .map((heading) => {
      const sections = (heading.children ?? [heading]).map((section) => ({
        text: heading.children ? section.text : '',
        functions: functions.filter((one) => one.heading === section),
      }))
      return { text: heading.text, sections: sections.filter((one) => one.functions.length > 0) }
    })
    .filter(({ sections }) => sections.length > 0)
}
