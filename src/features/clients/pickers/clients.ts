import { defineWindow } from '@/foundation/platform'
import type { ClientPickerProps } from '../clientPicker/clientPickerCtrl'
import type { ClientChoice } from '../types'

const openPicker = defineWindow(() => import('../clientPicker/ClientPicker.vue'))

/** Answers the chosen client, or nothing when the user closes the window. */
export const pickClient = async (options: Omit<ClientPickerProps, 'ticked'> = {}) =>
  (await openPicker(options))?.[0]

/** Answers the ticked clients, which may be none, however the window is closed. */
export const pickClients = (ticked: ClientChoice[] = []) => openPicker({ ticked })
