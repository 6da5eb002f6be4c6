/** For a client whom no trainer has any more: they never become a trainer themselves. */
export const NO_TRAINER_PATH = '/no-trainer'

let replaceRoute: ((path: string) => Promise<unknown>) | null = null

/** Start-up hands in the router, which is built after the session. */
export function setRouteReplacer(replace: (path: string) => Promise<unknown>): void {
  replaceRoute = replace
}

export async function replaceCurrentRoute(path: string): Promise<void> {
  if (replaceRoute) await replaceRoute(path)
  else location.replace(path)
}
