import { sha256 } from 'js-sha256'

/** The numbers of the joined points in drawing order, counted from 1 row by row. */
export type Pattern = readonly number[]

export interface Position {
  x: number
  y: number
}

export interface GridPoint extends Position {
  index: number
}

export function gridPoints(matrix: number, radius: number): GridPoint[] {
  const centre = (step: number) => 4 * radius * step + 2 * radius
  return Array.from({ length: matrix * matrix }, (_, place) => ({
    x: centre(place % matrix),
    y: centre(Math.floor(place / matrix)),
    index: place + 1,
  }))
}

/** A point is hit within the square around its ring, which forgives a hasty finger. */
export function pointAt(points: GridPoint[], { x, y }: Position, radius: number) {
  return points.find((point) => Math.abs(point.x - x) < radius && Math.abs(point.y - y) < radius)
}

export function validatePassword(first?: readonly unknown[], second?: readonly unknown[]): boolean {
  if (!first?.length || first.length !== second?.length) return false
  return first.every((point, place) => point === second[place])
}

export const digestOf = (pattern: Pattern) => sha256(pattern.join(','))

/** Earlier versions stored the pattern itself in place of its digest. */
export function matchesStored(pattern: Pattern, stored: unknown): boolean {
  return Array.isArray(stored) ? validatePassword(pattern, stored) : stored === digestOf(pattern)
}
