import { getAppOrigin } from './settings'

/** Leaves a line in the web server's log. Works before the configuration is loaded. */
export function sendBeacon(fields: Record<string, string>): void {
  const query = new URLSearchParams({ ...fields, t: `${Date.now()}` })
  new Image().src = `${getAppOrigin()}/favicon.svg?${query}`
}
