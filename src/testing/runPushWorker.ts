interface PushWorker {
  handlePush: (push: object) => Promise<void>
  openPath: (path: string) => Promise<unknown>
}

/** The push worker as it is served, when none of the application's pages is open. */
export async function runPushWorker(scope: {
  registration?: object
  clients?: object
}): Promise<PushWorker> {
  const source = await (await fetch('/firebase-messaging-sw.js')).text()
  const self = {
    addEventListener: () => undefined,
    location,
    ...scope,
    clients: { matchAll: () => [], ...scope.clients },
  }
  return new Function('self', `${source}; return { handlePush, openPath }`)(self)
}
