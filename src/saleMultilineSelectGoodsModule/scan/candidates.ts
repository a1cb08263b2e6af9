import { defineWindow } from '@/platform'

/** Asks which of several units a code meant. */
export const chooseCandidate = defineWindow(() => import('./CandidateWindow.vue'))
