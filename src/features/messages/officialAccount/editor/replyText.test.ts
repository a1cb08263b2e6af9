/*
 * Checks how a reply passes between the cloud's markup, the edited area and plain text, and which
 * links and keywords are refused. Expected links are mostly built with `anchorOf`, whose exact
 * form the first test pins down.
 */
import { expect, it } from 'vitest'
import {
  anchorOf,
  contentOf,
  keywordObjection,
  markupOf,
  pageLinkObjection,
  type ReplyLink,
  textOf,
  webLinkObjection,
  wordsOf,
} from './replyText'

/**
 * The address ends in the length of the name, so names of different lengths get different links.
 */
const web = (name: string): ReplyLink => ({ name, href: `https://a.test/${name.length}` })
const page: ReplyLink = { name: '进店', href: 'https://a.test', appid: 'wx1', path: 'pages/a' }

it('writes links in the form that the cloud knows', () => {
  expect(anchorOf(page)).toBe(
    '<a data-miniprogram-appid="wx1" data-miniprogram-path="pages/a" href="https://a.test">进店</a>',
  )
})

// Names are searched as plain text, so the dot and brackets of the first case match literally. In
// the second, the page's name is not found and is skipped, and the next link takes the second
// place, leaving the third as words. A name with a blank is never linked.
it.each<[string, ReplyLink[], string]>([
  ['第一行\n看a.b(1)吧', [web('a.b(1)')], `第一行<br/>看${anchorOf(web('a.b(1)'))}吧`],
  ['看 看 看', [web('看'), page, web('看')], `${anchorOf(web('看'))} ${anchorOf(web('看'))} 看`],
  ['点 这里', [web('点 这里')], '点 这里'],
])('reads the edited text %j with its links', (text, links, content) => {
  expect(contentOf(text, links)).toBe(content)
})

// A `<br>` alone in a block gives one empty line, not two.
it.each([
  ['您好<div><br></div><div>新品到了</div>', '您好\n\n新品到了'],
  ['<div>您好</div><div>看<a href="x">这里</a></div>', '您好\n看这里'],
  ['第一行<br><br>第三行<div><br></div>', '第一行\n\n第三行\n'],
  ['<br>', ''],
])('takes the lines of the edited area %s as they are seen', (markup, text) => {
  const area = document.createElement('div')
  area.innerHTML = markup
  expect(textOf(area)).toBe(text)
})

it('shows what was typed as text, and only links as links', () => {
  // The last anchor carries an `onclick`, so it does not fit the cloud's form and is escaped like
  // typed text.
  const content = `<b>1</b><br/>${anchorOf(page)}<a onclick="x" href="y">z</a>`
  expect(markupOf(content)).toBe(
    `&#60;b&#62;1&#60;/b&#62;<br>${anchorOf(page)}&#60;a onclick=&#34;x&#34; href=&#34;y&#34;&#62;z&#60;/a&#62;`,
  )
  expect(wordsOf(`新品<br/>${anchorOf(page)}！`)).toBe('新品 进店！')
})

it.each([
  [{ href: 'ftp://a.test', name: '看' }, '请输入http://或https://开头的链接！'],
  [{ href: 'https://a.test/"onclick="x', name: '看' }, '超链接地址不能包含引号、尖括号和空格'],
  [{ href: 'https://a.test', name: '<b>' }, '超链接名称不能包含引号、尖括号和空格'],
  [{ href: 'https://a.test', name: '看' }, undefined],
])('says of the web link %j: %s', (link, objection) => {
  expect(webLinkObjection(link)).toBe(objection)
})

// The first id begins with a full-width letter, whose code lies above 0xff.
it.each([
  [{ appid: 'ｗx', name: '看', path: 'p' }, '小程序APPID不能包含中文'],
  [{ appid: 'wx1', name: '看', path: '' }, '请选择小程序路径'],
  [{ appid: 'wx1', name: '看', path: 'p' }, undefined],
])('says of the page link %j: %s', (link, objection) => {
  expect(pageLinkObjection(link)).toBe(objection)
})

// The limit is a width of 60, itself allowed: 30 wide characters make 60, while 29 of them and
// three Latin letters make 61.
it.each([
  ['汉'.repeat(30), true],
  ['汉'.repeat(31), false],
  ['a'.repeat(60), true],
  [`${'汉'.repeat(29)}abc`, false],
])('takes the keyword %s: %s', (keyword, isTaken) => {
  expect(keywordObjection(keyword) === undefined).toBe(isTaken)
})
