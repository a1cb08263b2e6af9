/*
 * Opens the side menu as a window, whose component is imported through a function instead of with
 * this module.
 */
import { defineWindow } from '@/foundation/platform'

export const openSideMenu = defineWindow(() => import('./SideMenu.vue'))
