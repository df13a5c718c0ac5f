import { readdirSync, readFileSync } from 'node:fs'
import { basename, dirname } from 'node:path'
import postcss from 'postcss'
import { parse } from 'vue/compiler-sfc'
import { root } from './ready.js'

// Styles stay once their page has been open, and reach whatever comes after it. So each selector holds a class that no stranger's
// template has: only files in the same folder may, and those that bring this one along. What `:not(…)` names doesn't count.

/** What stands in the `class` of this element and of those in it. */
const classesIn = ({ props = [], children = [] }) => [
  ...props.flatMap(({ name, arg, value, exp }) => {
    if (name.endsWith('class')) return value?.content.split(/\s+/) ?? []
    // The names in `{ 'tile--open': open }` and `'tile--open'`, not those of fields.
    return arg?.content?.endsWith('class') ? (exp.loc.source.match(/[\w-]+(?=['":\s])/g) ?? []) : []
  }),
  ...children.flatMap(classesIn),
]

const paths = readdirSync(`${root}src`, { recursive: true }).filter((path) => path.endsWith('.vue'))
const files = paths.map((path) => {
  const source = readFileSync(`${root}src/${path}`, 'utf8')
  const { template, styles } = parse(source, { sourceMap: false }).descriptor
  return { path, source, styles, classes: new Set(template && classesIn(template.ast)) }
})

function strayStyles({ path, styles }) {
  const strangers = files.filter(
    (other) => dirname(other.path) !== dirname(path) && !other.source.includes(`/${basename(path)}'`),
  )
  // The library's parts stand everywhere.
  const isOwn = (name) => !name.startsWith('van-') && !strangers.some(({ classes }) => classes.has(name))
  const found = []
  for (const { content } of styles)
    postcss.parse(content).walkRules(({ parent, selectors }) => {
      if (parent.type === 'rule' || parent.name?.endsWith('keyframes')) return
      for (const selector of selectors) {
        const classes = selector.replace(/:not\((\([^()]*\)|[^()])*\)/g, '').match(/(?<=\.)[\w-]+/g) ?? []
        if (!classes.some(isOwn)) found.push(`src/${path}: ${selector}`)
      }
    })
  return found
}

const strays = files.flatMap(strayStyles)
if (strays.length) {
  console.error(`These styles reach other pages, too. Each needs a class of its own file:\n  ${strays.join('\n  ')}`)
  process.exitCode = 1
}
