const rank = (path) => (path.startsWith('.') ? 2 : path.startsWith('@/') ? 1 : 0)
const byPath = (one, other) => {
  const [a, b] = [one, other].map((node) => node.source.value.toLowerCase())
  return rank(a) - rank(b) || (a < b ? -1 : Number(a > b))
}

/** Packages come first, then what the whole app shares, then neighbours; each by their paths. */
export default {
  meta: { fixable: 'code' },
  create: ({ sourceCode, report }) => ({
    Program({ body }) {
      const imports = body.filter(({ type }) => type === 'ImportDeclaration')
      // What runs by being imported may have to run in this order.
      if (imports.some(({ specifiers }) => !specifiers.length)) return
      const sorted = imports.toSorted(byPath)
      const node = imports.find((one, index) => one !== sorted[index])
      if (!node) return
      const fix = (fixer) => imports.map((one, index) => fixer.replaceText(one, sourceCode.getText(sorted[index])))
      report({ node, message: 'Imports stand in the order of their paths', fix })
    },
  }),
}
