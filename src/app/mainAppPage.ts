/*
 * Opens the page, then loads and mounts the main app.
 */
import { openPage } from './shell/page'

void openPage(async (root) => {
  // Loaded on demand, because openPage may first have to supply missing functions.
  const { mountMainApp } = await import('./mainApp')
  await mountMainApp(root)
})
