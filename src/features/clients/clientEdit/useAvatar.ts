/*
 * Keeps the shown picture of a client apart from the stored one, so that a new choice waits for
 * the save while a deletion takes effect at once.
 */
import { computed, ref } from 'vue'
import { addPictures } from '@/foundation/services'
import { toastShow, withSpinner } from '@/foundation/platform'
import { deleteClientHeadImg } from '../api'
import type { ClientDraft } from './loadClientEditor'

/** A new picture is stored with the client; a stored one is deleted at once. */
export function useAvatar(client: ClientDraft) {
  const stored = ref(client.headImg ?? '')

  async function choosePhoto() {
    const [picture] = await addPictures({ module: 'client', max: 1, albumText: '从相册选择' })
    if (picture) client.headImg = picture.url
  }

  async function deleteAvatar() {
    if (client.id && stored.value) await withSpinner(deleteClientHeadImg(client.id))
    client.headImg = stored.value = ''
    toastShow('删除成功！')
  }

  // Stored 'a' with 'b' shown gives 'b'; equal values, or both empty after a deletion, give ''.
  const unsaved = computed(() => (client.headImg === stored.value ? '' : (client.headImg ?? '')))
  return { stored, unsaved, choosePhoto, deleteAvatar }
}
