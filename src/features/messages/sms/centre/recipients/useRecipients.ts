import { computed, shallowRef } from 'vue'
import { isValidCellPhoneNo } from '@/foundation/core/text/validation'
import { usableNumber } from '@/foundation/core/text/phoneNumbers'
import type { SmsCentreParams } from '../../additions'
import type { ChosenClient } from '../../types'

export const isSupported = ({ cellphone }: ChosenClient) =>
  isValidCellPhoneNo(usableNumber(cellphone))

/** The clients who get a campaign. A group that came with the screen outlasts a change of tab. */
export function useRecipients(params: SmsCentreParams) {
  const isGroup = !!params.isFromClientMasketingCenter
  const onClientList = shallowRef<readonly ChosenClient[]>(
    isGroup ? (params.onClientList ?? []) : [],
  )
  /** The categories that they were chosen by, while nobody was ticked by hand since. */
  const clientItems = shallowRef<number[]>([])
  const unsupported = computed(() => onClientList.value.filter((client) => !isSupported(client)))

  function choose(clients: readonly ChosenClient[], chosenItems: number[] = []) {
    onClientList.value = clients
    clientItems.value = chosenItems
  }

  return {
    onClientList,
    clientItems,
    unsupported,
    choose,
    /** Another category may be meant for others. */
    clearUnlessGroup: () => {
      if (!isGroup) choose([])
    },
  }
}
