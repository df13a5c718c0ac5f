import createPurifier from 'dompurify'

const tags = [
  ...[
    'a',
    'b',
    'blockquote',
    'br',
    'code',
    'del',
    'div',
    'em',
    'figcaption',
    'figure',
    'font',
    'h1',
    'h2',
    'h3',
    'h4',
    'h5',
    'h6',
  ],
  ...['hr', 'i', 'img', 'ins', 'li', 'ol', 'p', 'pre', 's', 'section', 'small', 'span', 'strong', 'sub', 'sup', 'u', 'ul'],
  ...['caption', 'col', 'colgroup', 'table', 'tbody', 'td', 'tfoot', 'th', 'thead', 'tr'],
]
const attributes = ['alt', 'align', 'color', 'colspan', 'height', 'href', 'rowspan', 'src', 'start', 'style', 'title', 'width']

/** Web pages, phone numbers and places in the app; no other schemes. */
const addresses = /^(?:(?:https?|tel):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i

/** How a text may look; nothing that moves it out of its place or loads something. */
const looks = [
  ...['color', 'background-color', 'font-size', 'font-style', 'font-weight', 'line-height', 'letter-spacing'],
  ...['text-align', 'text-decoration', 'text-indent', 'vertical-align', 'white-space', 'width'],
  ...[
    'margin-top',
    'margin-bottom',
    'margin-left',
    'margin-right',
    'padding-top',
    'padding-bottom',
    'padding-left',
    'padding-right',
  ],
  ...['border-top', 'border-right', 'border-bottom', 'border-left', 'border-collapse', 'border-radius'],
]

const purifier = createPurifier(window)

purifier.addHook('afterSanitizeAttributes', (element) => {
  if (element instanceof HTMLElement && element.hasAttribute('style')) {
    const kept = looks.map((name) => [name, element.style.getPropertyValue(name)]).filter(([, value]) => value)
    element.setAttribute('style', kept.map(([name, value]) => `${name}:${value}`).join(';'))
  }
  if (element instanceof HTMLImageElement) element.loading = 'lazy'
})

/** HTML that a server sent, without anything that could run, load or cover something. */
export const cleanHtml = (html: unknown): string =>
  purifier.sanitize(String(html ?? ''), {
    ALLOWED_TAGS: tags,
    ALLOWED_ATTR: attributes,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    ALLOWED_URI_REGEXP: addresses,
  })
