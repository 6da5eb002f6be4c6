import type { PageLoader } from '../lazyRoute'

/**
 * Loads an area's pages by way of the one module that names their files: what every visitor loads
 * first would else grow with each new page.
 */
export const createAreaLoader =
  <Name extends string>(loadArea: () => Promise<{ modules: Record<Name, PageLoader> }>) =>
  (name: Name): PageLoader =>
  async () =>
    (await loadArea()).modules[name]()
