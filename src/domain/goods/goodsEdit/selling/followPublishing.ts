import { deepCopy } from '@/foundation/core/collections/records'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { withSpinner } from '@/foundation/platform'
import { mergeDrafts } from '../../rules/draft/mergeDrafts'
import { withPublishingOf } from '../../rules/draft/publishing'
import type { GoodsEditor } from '../editor'
import { loadStoredDraft } from '../loadStoredDraft'

/** Lays the user's changes over what the share sheet has done, which her save would otherwise undo. */
export async function followPublishing(editor: GoodsEditor): Promise<void> {
  const latest = await withSpinner(loadStoredDraft({ spuId: editor.stored?.spuId }))
  const { stored, draft } = editor
  if (!stored) return
  const followed = withPublishingOf(stored, latest)
  const merged = mergeDrafts(stored, draft, followed, ServerConfig.pricePrecision)
  editor.draft = deepCopy(merged ?? draft)
  editor.stored = followed
}
