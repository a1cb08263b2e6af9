import { deepCopy } from '@/foundation/core/collections/records'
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
  editor.draft = deepCopy(mergeDrafts(stored, draft, followed) ?? draft)
  editor.stored = followed
}
