import type { PageLoader } from '../lazyRoute'

/**
 * Loads an area's pages through one module that lists their files. Otherwise the entry script, which every
 * visitor loads, would grow with each page.
 */
export const createAreaLoader =
  <Name extends string>(loadArea: () => Promise<{ modules: Record<Name, PageLoader> }>) =>
  (name: Name): PageLoader =>
  async () =>
    (await loadArea()).modules[name]()
