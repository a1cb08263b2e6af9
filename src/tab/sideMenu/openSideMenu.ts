/*
 * Defines the side menu as a window whose component comes through a dynamic import.
 */
import { defineWindow } from '@/platform'

export const openSideMenu = defineWindow(() => import('./SideMenu.vue'))
