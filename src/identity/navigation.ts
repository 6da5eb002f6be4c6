/** The page for clients whose trainer has removed them. They aren't made trainers automatically. */
export const NO_TRAINER_PATH = '/no-trainer'

let replaceRoute: ((path: string) => Promise<unknown>) | null = null

/** The router is created after the session, so start-up passes it later. */
export function setRouteReplacer(replace: (path: string) => Promise<unknown>): void {
  replaceRoute = replace
}

export async function replaceCurrentRoute(path: string): Promise<void> {
  if (replaceRoute) await replaceRoute(path)
  else location.replace(path)
}
