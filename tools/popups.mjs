const LOADER =
  /defineAsyncComponent\(\{\s*loader: \(\) => import\("\.\.\/(\w+)\.js"\)\.then\(\(m\) => m\.default\),\s*suspensible: false\s*\}\)/g

/**
 * The UI library fetches by itself what pops up over a page, and takes the page away when that file is
 * lost. So it comes with what opens it.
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
      return { code: imports.join('') + bundled, map: null }
    },
  },
}

const KEPT = 'context.layersWithOutsidePointerEventsDisabled.has(layer)'
const FORGOTTEN =
  'context.layersWithOutsidePointerEventsDisabled.size > 0 && toRaw(context.layersWithOutsidePointerEventsDisabled).has(layer)'

let areForgotten = false

/**
 * Vue remembers what a reactive set was asked for. The UI library asks for the elements of dialogs and
 * menus, which would hold their pages in memory long after these were left.
 * @type {import('vite').Plugin}
 */
export const forgetPopups = {
  name: 'forget-popups',
  apply: 'build', // for development and tests, the optimizer of libraries has it too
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
