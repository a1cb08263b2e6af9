import MarkdownIt from 'markdown-it'

// What the cloud writes is outside input: tags stay text, and no link can run a script.
const markdown = new MarkdownIt({ html: false, breaks: true })

/**
 * The text as HTML, in one piece for each paragraph, list or table. While a text is being typed
 * only its last piece changes, so a page need not draw the others again.
 */
export function renderBlocks(text: string): string[] {
  const environment = {}
  const tokens = markdown.parse(text, environment)
  const blocks: string[] = []
  let start = 0
  for (let end = 1, depth = 0; end <= tokens.length; end++) {
    depth += tokens[end - 1]?.nesting ?? 0
    if (depth > 0) continue
    blocks.push(markdown.renderer.render(tokens.slice(start, end), markdown.options, environment))
    start = end
  }
  return blocks
}
