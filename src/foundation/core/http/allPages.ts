/** The rows of all pages, for a short list that the back end gives only page by page. */
export async function allPages<Row>(
  load: (page: number) => Promise<{ rows: Row[]; total: number }>,
) {
  const { rows, total } = await load(1)
  const all = [...rows]
  for (let page = 2; page <= total; page++) all.push(...(await load(page)).rows)
  return all
}
