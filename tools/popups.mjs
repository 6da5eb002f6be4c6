const LOADER =
  /defineAsyncComponent\(\{\s*loader: \(\) => import\("\.\.\/(\w+)\.js"\)\.then\(\(m\) => m\.default\),\s*suspensible: false\s*\}\)/g

let areBundled = false

/**
 * Bundles the content of popups with the components that open them. The UI library would load it on demand,
 * and a failed load would replace the whole page by an error.
 * @type {import('vite').Plugin}
 */
export const bundlePopups = {
  name: 'bundle-popups',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: /\/reka-ui\/dist\/\w+\/\w+Content\.js$/, code: 'defineAsyncComponent' },
    handler(code) {
      /** @type {string[]} */
      const imports = []
      const bundled = code.replace(LOADER, (_loader, name) => {
        imports.push(`import { ${name}_default } from "./${name}.js"\n`)
        return `${name}_default`
      })
      if (bundled.includes('import('))
        throw new Error('The UI library fetches its parts differently')
      areBundled = true
      return { code: imports.join('') + bundled, map: null }
    },
  },
  generateBundle() {
    if (areBundled) return
    throw new Error('The UI library has moved its popups: see if it still loads them on demand')
  },
}

const KEPT = 'context.layersWithOutsidePointerEventsDisabled.has(layer)'
const FORGOTTEN =
  'context.layersWithOutsidePointerEventsDisabled.size > 0 && toRaw(context.layersWithOutsidePointerEventsDisabled).has(layer)'

let areForgotten = false

/**
 * Fixes a memory leak: the UI library looks up elements of dialogs and menus in a reactive set, and Vue keeps
 * every looked-up element as a dependency, with its whole page.
 * @type {import('vite').Plugin}
 */
export const forgetPopups = {
  name: 'forget-popups',
  apply: 'build', // in development and tests the dependency optimizer has bundled the library already
  transform: {
    filter: { id: /\/reka-ui\/dist\/DismissableLayer\/DismissableLayer\.js$/ },
    handler(code) {
      areForgotten = code.includes(KEPT)
      return { code: `import { toRaw } from "vue"\n${code.replace(KEPT, FORGOTTEN)}`, map: null }
    },
  },
  generateBundle() {
    if (areForgotten) return
    throw new Error(
      'The UI library asks for open dialogs differently: see if it forgets them itself',
    )
  },
}
