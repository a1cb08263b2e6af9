import type { VisitRecord } from '../settingsTypes'

export interface ClientVisits {
  /** The latest of her visits. */
  latest: VisitRecord
  /** All of them, the oldest first. */
  visitList: VisitRecord[]
}

const timeOf = ({ visitTime }: VisitRecord) => visitTime ?? ''

/** Guests and members without a client are told apart as far as they can be. */
const visitorOf = ({ clientId, memberId }: VisitRecord, index: number) =>
  clientId ? `client ${clientId}` : Number(memberId) ? `member ${memberId}` : `guest ${index}`

/** One entry for each client, whoever came last first. Visits without a time go last. */
export function visitsByClient(visits: readonly VisitRecord[]): ClientVisits[] {
  const clients = new Map<string, VisitRecord[]>()
  for (const [index, visit] of visits.entries()) {
    const visitor = visitorOf(visit, index)
    const hers = clients.get(visitor) ?? []
    const later = hers.findIndex((other) => timeOf(other) > timeOf(visit))
    hers.splice(later < 0 ? hers.length : later, 0, visit)
    clients.set(visitor, hers)
  }
  return [...clients.values()]
    .flatMap((visitList) => {
      const latest = visitList[visitList.length - 1]
      return latest ? [{ latest, visitList }] : []
    })
    .sort((one, other) => timeOf(other.latest).localeCompare(timeOf(one.latest)))
}

export const isGuest = ({ memberId }: VisitRecord) => !Number(memberId)

export const hasClient = (visit: VisitRecord): visit is VisitRecord & { clientId: number } =>
  !!visit.clientId && Number(visit.isDelete) !== 1
