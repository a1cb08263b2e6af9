import type { PostRow } from '../types'

const MOST = 3

/** What stands for a post without a text: its video's cover, then its pictures. */
export function thumbnailsOf({
  content,
  shopPostAlbumVOList: pictures,
  shopPostVideoVOList: [video],
}: Pick<PostRow, 'content' | 'shopPostAlbumVOList' | 'shopPostVideoVOList'>): string[] {
  if (content) return []
  const covers = video ? [video.titleImgUrl] : []
  return [...covers, ...pictures.map(({ imgUrl }) => imgUrl)].slice(0, MOST)
}
