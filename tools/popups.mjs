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
