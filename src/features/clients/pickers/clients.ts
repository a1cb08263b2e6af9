import { defineWindow } from '@/foundation/platform'
import type { ClientPickerProps } from '../clientPicker/clientPickerCtrl'

const openPicker = defineWindow(() => import('../clientPicker/ClientPicker.vue'))

/** Answers the chosen client, or nothing when the user closes the window. */
export const pickClient = (options: ClientPickerProps = {}) => openPicker(options)
