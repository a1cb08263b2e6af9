/*
 * Mounts the app for label templates, in which both page names open the same editor.
 */
import { subAppOf } from './mountSubApp'

const editor = () => import('@/domain/printing/labels/customLabel/CustomTemplatePage.vue')

export const mountPrintApp = subAppOf({
  name: 'printSubApp',
  pages: { addCustomTemplate: editor, customLabelDetail: editor },
  // Only the query is passed on, nested under `query`; the entry's `params` are dropped.
  paramsOf: ({ query }) => ({ query }),
})
