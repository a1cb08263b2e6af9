import type { VisitRecord } from '../settingsTypes'

export interface ClientVisits {
  /** The latest of her visits. */
  latest: VisitRecord
  /** All of them, the oldest first. */
  visitList: VisitRecord[]
}

const timeOf = ({ visitTime }: VisitRecord) => visitTime ?? ''

/** One entry for each client, whoever came last first. Visits without a time go last. */
export function visitsByClient(visits: readonly VisitRecord[]): ClientVisits[] {
  const clients = new Map<number | undefined, VisitRecord[]>()
  for (const visit of visits) {
    const clientId = visit.clientId ?? undefined
    const hers = clients.get(clientId) ?? []
    const later = hers.findIndex((other) => timeOf(other) > timeOf(visit))
    hers.splice(later < 0 ? hers.length : later, 0, visit)
    clients.set(clientId, hers)
  }
  return [...clients.values()]
    .flatMap((visitList) => {
      const latest = visitList[visitList.length - 1]
      return latest ? [{ latest, visitList }] : []
    })
    .sort((one, other) => timeOf(other.latest).localeCompare(timeOf(one.latest)))
}

export const isGuest = ({ memberId }: VisitRecord) => !Number(memberId)
