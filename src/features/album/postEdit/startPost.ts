/*
 * Prepares a new post from chosen media: pictures are put into the album where needed, covers are
 * looked up and related goods added, all at once.
 */
import { RequestError } from '@/foundation/core/http'
import { uploadSpuImage } from '../api'
import { newPost, withGoods } from '../rules/posts'
import type { PostInfo, PostPicture, PostStart } from '../types'
import { mediaIdsOf, relatedGoodsOf, withCover } from './usePostMedia'

/** A SKU's picture comes with its address alone. */
async function uploadPhotoBySpu(picture: PostPicture): Promise<PostPicture> {
  // A picture with an imgId is already in the album and is not uploaded again.
  const known = picture.imgId ? picture : await uploadSpuImage(picture.imgUrl)
  if (known) return known
  throw new RequestError('refused', { message: '商品图片加入相册失败，请重试' })
}

/** A new post, with the goods that its media show. */
export async function startPost(start: PostStart): Promise<PostInfo> {
  const post = newPost(start)
  // One picture that cannot be added fails the whole start, whereas missing covers or goods do
  // not.
  const [postAlbumVOList, shopPostVideoVOList, goods] = await Promise.all([
    Promise.all(post.postAlbumVOList.map(uploadPhotoBySpu)),
    Promise.all(post.shopPostVideoVOList.map(withCover)),
    relatedGoodsOf(mediaIdsOf(start)),
  ])
  const postGoodsVOList = withGoods(post.postGoodsVOList, goods)
  return { ...post, postAlbumVOList, shopPostVideoVOList, postGoodsVOList }
}
