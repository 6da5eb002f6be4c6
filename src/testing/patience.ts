import { vi } from 'vitest'

/** How long tests wait for what has to come, also on a machine that is busy with other things. */
const PATIENCE = 10_000

const { waitFor } = vi
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: PATIENCE, ...options })
