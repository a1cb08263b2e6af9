import { ref } from 'vue'
import { editClientTags, pickClientTags } from '../pickers/tags'
import type { LoadedClient } from './loadClientEditor'

/** A new client's tags wait for her first save. Those of a saved one are stored at once. */
export function useTags({ client: { id, clientName }, tags }: LoadedClient) {
  const chosen = ref(tags)

  async function choose() {
    const answer = id
      ? await editClientTags({ id, clientName }, chosen.value)
      : await pickClientTags({ selected: chosen.value })
    if (answer) chosen.value = answer
  }

  return { chosen, choose }
}
