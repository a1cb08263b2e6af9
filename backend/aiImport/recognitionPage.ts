/*
 * Serves a page with one button for each prepared paper. The result of a paper waits as JSON in
 * its button's data attribute; a click parses it and posts it to the parent window as an import
 * result.
 */
import { html, raw } from 'hono/html'
import type { Area } from '../frame/area'
import { PAPERS, resultOf } from './papers'

/**
 * Fixed text, put in through raw. Other values are escaped by html, which the JSON in the data
 * attribute relies on: its quotes would otherwise end the attribute.
 */
const STYLE = `
  body { margin: 0; padding: 16px; background: #f4f5f7; color: #1b1f23; font: 15px/1.6 sans-serif }
  h1 { margin: 0; font-size: 17px }
  p { margin: 4px 0 16px; color: #687078 }
  button { display: block; width: 100%; margin-bottom: 8px; padding: 12px 16px; border: 0;
    border-radius: 8px; background: #fff; color: inherit; font: inherit; text-align: left }
  small { display: block; color: #687078 }`

/** It takes the place of the maker's page, and reads no photo: it hands over papers made up before. */
const render = () =>
  html`<!doctype html>
    <html lang="zh-CN">
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <link rel="icon" href="data:," />
      <title>AI入库</title>
      ${raw(`<style>${STYLE}</style>`)}
      <h1>示例单据，未识别任何照片</h1>
      <p>试用环境没有识别服务。请选一张准备好的单据。</p>
      ${PAPERS.map(
        (paper) =>
          html`<button data-result="${JSON.stringify(resultOf(paper))}">
            ${paper.title}<small>${paper.note}</small>
          </button>`,
      )}
      ${raw(`<script>
        for (const button of document.querySelectorAll('button')) {
          button.onclick = () => {
            const thirdPartyImport = JSON.parse(button.dataset.result)
            parent.postMessage({ actionType: 'importResult', object: { thirdPartyImport } }, location.origin)
          }
        }
      </script>`)}
    </html>`

/**
 * Both paths give the same page. It posts to its own origin, so the parent window gets the message
 * only if it shares that origin.
 */
export const recognitionPageArea: Area = {
  mount(app) {
    for (const site of ['app', 'devapp'])
      app.get(`/cdn/${site}/order-import-front/index.html`, (context) => context.html(render()))
  },
}
