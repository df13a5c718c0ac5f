const propertyOf = (record, name) =>
  record?.properties?.find(({ type, key }) => type === 'Property' && (key.name ?? key.value) === name)?.value

/** The names that a watcher calls: `'load'`, `{ handler: 'load' }`, or several of them. */
function namesIn(watcher) {
  if (watcher?.type === 'ArrayExpression') return watcher.elements.flatMap(namesIn)
  const handler = propertyOf(watcher, 'handler') ?? watcher
  return typeof handler?.value === 'string' ? [handler] : []
}

/** What a watcher names is looked up among `methods` alone when the app is built, and a name that isn't there is passed over in silence. */
export default {
  create: ({ report }) => ({
    'Property[key.name="watch"] > ObjectExpression'(watchers) {
      const methods = propertyOf(watchers.parent.parent, 'methods')
      for (const name of watchers.properties.flatMap(({ value }) => namesIn(value)))
        if (!propertyOf(methods, name.value))
          report({ node: name, message: `${name.value} is none of the methods: people's app would never call it` })
    },
  }),
}
