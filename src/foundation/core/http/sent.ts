/** A record as it arrives: any member, however deep, may be missing or null. */
export type Sent<Shape> = Shape extends (infer Item)[]
  ? Sent<Item>[]
  : Shape extends object
    ? { [Member in keyof Shape]?: Sent<Shape[Member]> | null }
    : Shape

/** What was sent, with `blank` standing in for each member that is missing or null. */
export function filled<Shape extends object>(blank: Shape, sent?: Sent<Shape> | null): Shape {
  const present = Object.entries(sent ?? {}).filter(([, value]) => value != null)
  return { ...blank, ...Object.fromEntries(present) }
}
