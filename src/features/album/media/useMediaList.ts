import { useScreen } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { getMediaPage } from '../api'
import { keyOfMedia } from '../rules/media'
import type { MediaQuery } from '../types'

export function useMediaList(query: () => MediaQuery = () => ({})) {
  const list = usePagedList({ query, load: getMediaPage, key: keyOfMedia })
  // Posts and goods change how often an item is used.
  useScreen().onStale(['albumMedia', 'albumPosts', 'goods'], list.reload)
  return list
}
