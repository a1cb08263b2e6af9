const NARROW = 256
const LONGEST_SHOWN = 21
const [SHORTEST_NAME, LONGEST_NAME] = [7, 25]
const ROOM_FOR_DOTS = 30

/** Cuts a text for display. A narrow character counts one byte, any other two. */
export function handleStringLength(text: string, length: number): string {
  const sizeOf = (character: string) => (character.charCodeAt(0) < NARROW ? 1 : 2)
  const characters = [...text]
  const total = characters.reduce((bytes, character) => bytes + sizeOf(character), 0)
  if (total <= length) return text
  let bytes = 0
  const end = characters.findIndex((character) => (bytes += sizeOf(character)) >= length)
  return `${characters.slice(0, Math.min(end, LONGEST_SHOWN)).join('')}...`
}

/** The shop's name as it fits into `room` pixels, by the width that its text takes. */
export function handleShopName(
  name: string,
  room: number,
  widthOf: (text: string) => number,
): string {
  if (widthOf(name) < room) return name
  let length = SHORTEST_NAME
  while (length < LONGEST_NAME && widthOf(name.slice(0, length)) <= room - ROOM_FOR_DOTS) length++
  return `${name.slice(0, length)}...`
}
