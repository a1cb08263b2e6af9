import { defineWindow } from '@/foundation/platform'

/** Answers the chosen sender, whole. Unless `readonly`, senders are also kept here. */
export const pickSender = defineWindow(() => import('../senders/SenderPicker.vue'))
