import { reportFailure } from '@/foundation/platform'

/**
 * The `load` of a paged list whose figures take a request of their own. They are asked beside the
 * first page and come as `figures` with every page. When they fail, the list stands without them.
 */
export function withSideFigures<Query, Page, Figures>(
  loadPage: (page: number, query: Query) => Promise<Page>,
  loadFigures: (query: Query) => Promise<Figures>,
) {
  let asked: Promise<{ figures?: Figures; error?: unknown }> | undefined
  return async (page: number, query: Query) => {
    if (page === 1) {
      asked = loadFigures(query).then(
        (figures) => ({ figures }),
        (error: unknown) => ({ error }),
      )
    }
    const [listed, outcome] = await Promise.all([loadPage(page, query), asked])
    // Where the page has failed too, the list tells of it.
    if (page === 1 && outcome?.error) reportFailure(outcome.error)
    return { ...listed, figures: outcome?.figures }
  }
}
