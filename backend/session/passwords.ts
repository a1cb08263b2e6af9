import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

/** The trial accounts' passwords are printed at every start: a slow hash would guard nothing. */
const COST = 1024

const derive = (finalPassword: string, salt: string) =>
  scryptSync(finalPassword, salt, 32, { cost: COST })

/** What the shop keeps of a password that arrives in its final form. */
export function hashPassword(finalPassword: string): string {
  const salt = randomBytes(16).toString('hex')
  return `${salt}:${derive(finalPassword, salt).toString('hex')}`
}

export function isPassword(finalPassword: string, passwordHash: string | null): boolean {
  const [salt, hash] = passwordHash?.split(':') ?? []
  if (!salt || !hash) return false
  return timingSafeEqual(derive(finalPassword, salt), Buffer.from(hash, 'hex'))
}
