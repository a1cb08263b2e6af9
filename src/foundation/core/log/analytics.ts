/**
 * Passes named events on to an analytics service that is handed in at run time. All three senders
 * share that one service: until connectAnalytics has set it, they do nothing, and afterwards a
 * failed call is swallowed.
 */
interface AnalyticsService {
  onEventWithLabel(eventId: string, label: string): Promise<void>
  onEventWithParameters(eventId: string, parameters: object): Promise<void>
}

let service: AnalyticsService | undefined

/** Called once the user has consented and the service has started. Earlier events are dropped. */
export function connectAnalytics(started: AnalyticsService): void {
  service = started
}

export function umengOnEventWithLabel(eventId: string, label: string): void {
  // Without a service the chain ends before catch is reached.
  service?.onEventWithLabel(eventId, label).catch(() => undefined)
}

export function umengOnEventWithParameters(eventId: string, parameters: object): void {
  service?.onEventWithParameters(eventId, parameters).catch(() => undefined)
}

export function publicBurialMethod(eventId: string, name: string, value: string | number): void {
  umengOnEventWithParameters(eventId, { [name]: value })
}
