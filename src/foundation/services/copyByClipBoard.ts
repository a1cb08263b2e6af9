import { copyText } from '.'

/** Copies a text, with a message that names what it was. */
export async function copyByClipBoard(text: string | undefined, title?: string): Promise<void> {
  if (!text) return
  const named = title ? ` "${title}" ` : ''
  await copyText(text, `${named}复制到粘贴板成功！`, `${named}复制到粘贴板失败！`)
}
