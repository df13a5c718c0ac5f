/*
 * Places the rich text component with HTML as a server might send it, and checks what is left of
 * it in the DOM, that it fits the page's width, and where its links lead. `shown` does the placing
 * and hands back both the phone and the element that holds the content.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import RichText from './rich-text.vue'

const shown = async (content: string) => {
  const phone = await place(RichText, { content })
  return { phone, box: await phone.until(() => phone.element.querySelector<HTMLElement>('.rich-text')) }
}

test('what could run, load or cover something is taken out, the text stays', async () => {
  // The second entry is a selector that must find nothing. It is searched below the box, so the
  // box's own class doesn't count for '[id], [class]'.
  const cases: [html: string, gone: string][] = [
    ['<p>正文<script>alert(1)</script></p>', 'script'],
    ['<p>正文</p><iframe src="https://a.example"></iframe>', 'iframe'],
    ['<p>正文</p><style>body{display:none}</style>', 'style'],
    ['<p>正文</p><form action="/x"><input name="password"></form>', 'input, form'],
    ['<p>正文</p><img src="x.png" onerror="alert(1)">', '[onerror]'],
    ['<p>正文<a href="javascript:alert(1)">看</a></p>', '[href]'],
    ['<p>正文<a href=" java&#9;script:alert(1)">看</a></p>', '[href]'],
    ['<p>正文<a href="data:text/html,x">看</a></p>', '[href]'],
    ['<p id="app" class="page">正文</p>', '[id], [class]'],
    ['<p>正文</p><svg><a href="/x">看</a></svg>', 'svg'],
  ]
  for (const [html, gone] of cases) {
    const { box } = await shown(html)
    // The HTML is passed as the message, so that a failure in the loop tells which case it was.
    expect(box.textContent, html).toContain('正文')
    expect(box.querySelector(gone), html).toBeNull()
  }
  const { box } = await shown(
    '<p style="position:fixed;top:0;color:red;background-image:url(https://spy.example/a.png)">正文</p>',
  )
  // Of the four declarations only the colour is left: `position`, `top` and `background-image` are
  // not among the kept looks.
  expect(box.querySelector('p')?.getAttribute('style')).toBe('color:red')
})

test('pictures and tables keep to the width of the page', async () => {
  // The picture asks for 1200 px by attribute and by style, and twenty cells that shouldn't wrap
  // are wider than the page. Both have to keep within 375 px.
  const { box } = await shown(
    `<p><img src="/img/goods/1.png" width="1200" height="600" style="width:1200px"></p>
     <table><tr>${'<td>不换行的一格内容</td>'.repeat(20)}</tr></table>`,
  )
  expect(box.querySelector('img')?.getBoundingClientRect().width).toBeLessThanOrEqual(375)
  expect(box.scrollWidth).toBeLessThanOrEqual(375)
})

test('a link opens inside the app', async () => {
  const { phone } = await shown('<a href="https://www.vexo.example/a?b=1&amp;c=2">活动说明</a>')
  await phone.tap('活动说明')
  await phone.arrives('/pages/web/web')
  // The `&amp;` of the HTML is a plain `&` in the link's address, and has to arrive that way, with
  // both parameters.
  expect(phone.page().url).toBe('https://www.vexo.example/a?b=1&c=2')
})
