import { markGoodsStale } from '@/domain/goods/staleMarks'
import { markStale, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { closePost, deletePostInfo, openPost } from './api'

/** A goods item counts as published while its post is shown. */
export function markPostsStale(): void {
  markStale('albumPosts')
  markGoodsStale()
}

/** Each change throws when it is refused, and answers false when the user thought better of it. */
async function change(request: Promise<unknown>, success: string): Promise<true> {
  await withSpinner(request)
  toastShow(success, { duration: 'short' })
  markPostsStale()
  return true
}

export const reOpenDynamic = (postId: number) => change(openPost(postId), '发布成功')

export const closeDynamic = async (postId: number) =>
  (await showConfirm('关闭后小程序中不再展示给客户查看。确认关闭该动态？', {
    buttons: ['取消', '确认关闭'],
  })) && change(closePost(postId), '关闭成功')

export const deleteDynamic = async (postId: number) =>
  (await showConfirm('确认删除该动态？', { buttons: ['取消', '确认删除'], danger: true })) &&
  change(deletePostInfo(postId), '删除成功')
