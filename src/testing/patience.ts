import { vi } from 'vitest'

/** The time limit of waiting assertions, long enough for a busy machine. */
const PATIENCE = 10_000

const { waitFor } = vi
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: PATIENCE, ...options })
