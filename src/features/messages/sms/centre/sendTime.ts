/** The whole hours at which messages may go out. */
export const HOURS = Array.from({ length: 15 }, (_, index) => {
  const hour = `${String(index + 8).padStart(2, '0')}:00`
  return { value: hour, text: hour }
})

/** That day at that hour, by this phone's clock. */
export function atHour(day: Date | number, hour: string): number {
  return new Date(day).setHours(Number.parseInt(hour, 10), 0, 0, 0)
}
