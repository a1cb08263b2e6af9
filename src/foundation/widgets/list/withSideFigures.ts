import { shallowRef } from 'vue'
import { reportFailure } from '@/foundation/platform'

/**
 * The `load` of a paged list whose figures take a request of their own. They are asked beside the
 * first page, and every page has them as `figures` once they have come: the list does not wait for
 * them. When they fail, it stands without them.
 */
export function withSideFigures<Query, Page, Figures>(
  loadPage: (page: number, query: Query) => Promise<Page>,
  loadFigures: (query: Query) => Promise<Figures>,
) {
  let latest = shallowRef<Figures>()
  let queryOfLatest: string | undefined

  /** Gives what went wrong, if something did. */
  async function ask(query: Query): Promise<unknown> {
    const queryText = JSON.stringify(query)
    // Until they have come, the former ones stand, unless they answer another query.
    const figures = shallowRef(queryText === queryOfLatest ? latest.value : undefined)
    latest = figures
    queryOfLatest = queryText
    try {
      figures.value = await loadFigures(query)
    } catch (error) {
      figures.value = undefined
      return error
    }
    return undefined
  }

  return async (page: number, query: Query) => {
    const failure = page === 1 ? ask(query) : undefined
    const figures = latest
    const listed = await loadPage(page, query)
    // Where the page has failed too, the list tells of it.
    void failure?.then((error) => error && reportFailure(error))
    return {
      ...listed,
      get figures() {
        return figures.value
      },
    }
  }
}
