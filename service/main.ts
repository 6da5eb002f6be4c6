import { createServer, type RequestListener, type Server } from 'node:http'

import { buildFolder } from '../tools/buildFolder.mjs'
import { workOnDeletions } from './accounts/deletions'
import { createApi } from './api'
import { createApplication } from './application'
import { sendDueReminders } from './checkIns/reminders'
import { Control } from './control'
import { controlRoutes } from './control/routes'
import { allowCrossOrigin } from './crossOrigin'
import { createIdentity } from './identity'
import { workOnImports } from './imports/progress'
import { workOnLabels } from './nutrition/labels/publish'
import { forgetOldPhotos } from './onboarding/photos'
import { sendDueSignals } from './push/restTimerSignals'
import { currentDay, seed } from './seeds'
import { goOn } from './seeds/goOn'
import { readSettings } from './settings'
import { serveStaticFiles } from './staticFiles'
import { createStorage } from './storage'
import { Store } from './store'

const settings = readSettings()
const { port, identityPort, dataFolder } = settings

const store = new Store(dataFolder, { today: currentDay, seed, goOn })
workOnDeletions(store)
workOnImports(store)
workOnLabels(store)
sendDueSignals(store)
sendDueReminders(store)
const storage = createStorage(dataFolder)
forgetOldPhotos(store)
const identity = createIdentity({ port: identityPort, applicationPort: port, dataFolder, store })
const control = settings.hasControl ? new Control() : undefined

const applicationServer = createServer()
const identityServer = createServer()

const application = createApplication({
  identityPort,
  api: createApi(store, identity.findAccount),
  storage: storage.routes,
  control:
    control &&
    controlRoutes(control, {
      transaction: (work) => store.transaction(work),
      setTokenLife: identity.setTokenLife,
      async reset() {
        await store.transaction(async () => {
          store.reset()
          identity.reset()
          storage.reset()
          return true
        })
      },
    }),
  files: settings.isDevelopment
    ? await serveSources(applicationServer)
    : serveStaticFiles(() => control?.release ?? buildFolder),
})

/** Vite's own server, with hot reload over the same port. */
async function serveSources(server: Server): Promise<RequestListener> {
  const { createServer } = await import('vite')
  const vite = await createServer({ server: { middlewareMode: true, hmr: { server } } })
  return (request, response) => vite.middlewares(request, response)
}

async function listen(
  server: Server,
  port: number,
  name: 'application' | 'identity',
  handle: RequestListener,
): Promise<void> {
  const guarded = control?.guard(name, handle) ?? handle
  // Browsers send a request again when a connection they used before is cut: the cut would not show.
  if (control) server.maxRequestsPerSocket = 1
  server.on('request', (request, response) => {
    if (!allowCrossOrigin(request, response)) guarded(request, response)
  })
  await new Promise<void>((resolve) => {
    server.once('error', (error) => {
      console.error(
        `Port ${port} can't be used (${error.message}). PORT and IDENTITY_PORT set others.`,
      )
      process.exit(1)
    })
    server.listen(port, '127.0.0.1', resolve)
  })
}

await listen(identityServer, identityPort, 'identity', identity.handle)
await listen(applicationServer, port, 'application', application)

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => process.exit(0)) // every answered write is on the disk already
}

console.info(`
  Palvano: http://localhost:${port}

  Тренер    trainer@palvano.test
  Клиент    client@palvano.test
  Пароль    palvano-demo
`)
