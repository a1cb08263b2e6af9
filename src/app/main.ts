/*
 * Mounts the main app on the page's root, if there is one.
 */
import { mountMainApp } from './mainApp'

const host = document.getElementById('app')
if (host) void mountMainApp(host)
