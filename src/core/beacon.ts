import { getAppOrigin } from './settings'

/** Leaves a line in the log of whoever serves the application, even where nothing else works yet. */
export function sendBeacon(fields: Record<string, string>): void {
  const query = new URLSearchParams({ ...fields, t: `${Date.now()}` })
  new Image().src = `${getAppOrigin()}/favicon.svg?${query}`
}
