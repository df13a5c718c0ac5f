/** One piece of a goods' description, as the merchant moves it about. */
export interface GoodsDescPiece {
  type: 'img' | 'text' | 'line'
  id: number | string
  /** Empty while the picture is on its way. */
  pic_url?: string
  /** HTML without its paragraph. */
  text?: string
  /** In units of 1/750 of the phone's width, once the picture has been seen. */
  height?: number
  /** What it was written as, for as long as nobody changes it. */
  html?: string
}

const isBreak = (node: Node) => node.nodeName === 'BR'
const isBlank = (node: Node) => isBreak(node) || (node.nodeType === Node.TEXT_NODE && !node.textContent?.trim())

function htmlOf(nodes: Node[], around?: Element): string {
  const holder = document.createElement('div')
  const place = around ? holder.appendChild(around.cloneNode()) : holder
  nodes.forEach((node) => place.appendChild(node.cloneNode(true)))
  return holder.innerHTML
}

/** Neighbours that belong together: pictures and dividers stand alone, and so do paragraphs. */
function group(nodes: Node[], standsAlone: (node: Node) => boolean): Node[][] {
  const groups: Node[][] = []
  let open = false
  for (const node of nodes) {
    if (open && !standsAlone(node)) groups[groups.length - 1].push(node)
    else groups.push([node])
    open = !standsAlone(node)
  }
  return groups
}

function pieceOf(nodes: Node[], around?: Element): GoodsDescPiece {
  const html = htmlOf(nodes, around)
  const [first] = nodes
  if (first instanceof HTMLImageElement) return { type: 'img', id: '', pic_url: first.getAttribute('src') ?? '', html }
  if (first.nodeName === 'HR') return { type: 'line', id: '', html }
  return { type: 'text', id: '', text: htmlOf(nodes), html }
}

/** Takes a description apart. Put together again, it is what it was. */
export function readDescription(html: string): GoodsDescPiece[] {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const isOwn = (node: Node) => ['IMG', 'HR'].includes(node.nodeName)
  const pieces: GoodsDescPiece[] = []
  let before = ''
  const add = (nodes: Node[], around?: Element) => {
    // What can't be seen goes along with its neighbour.
    if (!nodes.every(isBlank)) {
      const piece = pieceOf(nodes, around)
      pieces.push({ ...piece, html: before + piece.html })
      before = ''
    } else if (pieces.length) pieces[pieces.length - 1].html += htmlOf(nodes, around)
    else before += htmlOf(nodes, around)
  }
  for (const nodes of group([...body.childNodes], (node) => isOwn(node) || node.nodeName === 'P' || isBreak(node))) {
    const [first] = nodes
    if (first.nodeName !== 'P') add(nodes)
    else if (!first.childNodes.length) add([document.createTextNode('')], first as Element)
    else for (const part of group([...first.childNodes], isOwn)) add(part, first as Element)
  }
  return pieces
}

const escaped = (address: string) => address.replace(/&/g, '&amp;').replace(/"/g, '&quot;')

export const writeDescription = (pieces: readonly GoodsDescPiece[]): string =>
  pieces
    .map(({ type, html, text = '', pic_url = '' }) => {
      if (html !== undefined) return html
      if (type === 'line') return '<hr>'
      return type === 'img' ? `<p><img src="${escaped(pic_url)}" alt=""></p>` : `<p>${text}</p>`
    })
    .join('')

const signs: [sign: string, written: string][] = [
  ['<', '&lt;'],
  ['>', '&gt;'],
  ['&', '&amp;'],
]

/** The text of a piece as somebody edits it: plain, with its tags where it has any. */
export const typedText = (text: string): string =>
  signs.reduce((typed, [sign, written]) => typed.replaceAll(written, sign), text.replace(/<br\s*\/?>/g, '\n'))

/** What was typed, as HTML: whatever is no tag and no sign of its own is meant as it stands. */
export const writtenText = (typed: string): string =>
  typed
    .replace(/&(?!#?\w+;)/g, '&amp;')
    .replace(/<(?!\/?[a-z][a-z0-9]*(\s[^<>]*)?>)/gi, '&lt;')
    .replace(/\r?\n/g, '<br>')
