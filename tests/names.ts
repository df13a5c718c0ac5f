import { cdp } from 'vitest/browser'

/** What people act on, or look at. */
const ROLES = [
  'button',
  'link',
  'checkbox',
  'radio',
  'switch',
  'tab',
  'textbox',
  'searchbox',
  'spinbutton',
  'option',
  'image',
  'dialog',
]

interface Frame {
  frame: { id: string; url: string }
  childFrames?: Frame[]
}
interface Said {
  ignored: boolean
  backendDOMNodeId: number
  role?: { value: string }
  name?: { value: string }
}

/** As a screen reader of this browser is told: it leaves out more than one would think. Gives what has no name. */
export async function nameless(): Promise<string[]> {
  const session = cdp() as { send(command: string, options?: object): Promise<any> }
  const { frameTree } = (await session.send('Page.getFrameTree')) as { frameTree: Frame }
  const ours = (frameTree.childFrames ?? []).find(({ frame }) => frame.url === location.href) ?? frameTree
  const { nodes } = (await session.send('Accessibility.getFullAXTree', { frameId: ours.frame.id })) as { nodes: Said[] }
  const found = nodes.filter(({ ignored, role, name }) => !ignored && ROLES.includes(role?.value ?? '') && !name?.value.trim())
  return Promise.all(
    found.map(async ({ backendDOMNodeId: backendNodeId }) => {
      const { outerHTML } = await session.send('DOM.getOuterHTML', { backendNodeId })
      return String(outerHTML).slice(0, 160)
    }),
  )
}
