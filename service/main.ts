/*
 * Starts the service: it takes both ports, opens the data, starts the background work on the store
 * and then attaches the request handlers to the two servers. Identity and application have a
 * server each but share the store. Depending on the settings, a control object is added that can
 * reset the data and stand in front of the handlers, and the files come either from Vite or from a
 * build folder.
 */
import { createServer, type RequestListener, type Server } from 'node:http'

import { buildFolder } from '../tools/buildFolder.mjs'
import { takePorts } from '../tools/ports.mjs'
import { workOnDeletions } from './accounts/deletions'
import { createApi } from './api'
import { createApplication } from './application'
import { sendDueReminders } from './checkIns/reminders'
import { copyReports } from './checkIns/reports'
import { Control } from './control'
import { controlRoutes } from './control/routes'
import { sparseAnswers } from './control/sparseAnswers'
import { allowCrossOrigin } from './crossOrigin'
import { createIdentity } from './identity'
import { workOnImports } from './imports/progress'
import { workOnLabels } from './nutrition/labels/publish'
import { forgetOldPhotos } from './onboarding/photos'
import { openData } from './openData'
import { sendDueSignals } from './push/restTimerSignals'
import { currentDay, seed } from './seeds'
import { goOn } from './seeds/goOn'
import { readSettings } from './settings'
import { serveStaticFiles } from './staticFiles'
import { createStorage } from './storage'

const settings = readSettings()
const { port, identityPort, dataFolder } = settings

// Takes the ports first, so that a second start by mistake doesn't touch the running service's data.
const applicationServer = createServer()
const identityServer = createServer()
await takePorts(settings, applicationServer, identityServer)

/**
 * The background work, identity and API below all use this store, so it has to be opened before
 * them.
 */
const { database, store } = openData(dataFolder, { today: currentDay, seed, goOn })
workOnDeletions(store)
workOnImports(store)
workOnLabels(store)
sendDueSignals(store)
sendDueReminders(store)
copyReports(store)
const storage = createStorage(dataFolder)
forgetOldPhotos(store)
const identity = createIdentity({
  port: identityPort,
  applicationPort: port,
  dataFolder,
  database,
  store,
})
/**
 * Without this setting, control stays undefined: its routes and the sparse answers are absent, and
 * requests go straight to their handlers.
 */
const control = settings.hasControl ? new Control() : undefined

const application = createApplication({
  identityPort,
  api: createApi(store, identity.findAccount),
  storage: storage.routes,
  shape: control && sparseAnswers(() => control.isSparse),
  control:
    control &&
    controlRoutes(control, {
      transaction: (work) => store.transaction(work),
      setTokenLife: identity.setTokenLife,
      // Store, identity and storage are reset together within one transaction, since they hold
      // data that belongs together.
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
    ? serveSources(applicationServer)
    : serveStaticFiles(() => control?.release ?? buildFolder),
})

/** Vite's development server with hot reload, on the same port. */
function serveSources(server: Server): RequestListener {
  // Vite is imported only here, so a start outside development never loads it. Its start begins
  // when the application is put together, not with the first request.
  const starting = import('vite').then(({ createServer }) =>
    createServer({ server: { middlewareMode: true, hmr: { server } } }),
  )
  // Requests that arrive while Vite is starting wait for the same promise.
  return async (request, response) => (await starting).middlewares(request, response)
}

function answer(server: Server, name: 'application' | 'identity', handle: RequestListener): void {
  // Without control, the handler is used as it is.
  const guarded = control?.guard(name, handle) ?? handle
  // One request per connection: browsers silently repeat a request if a reused connection is cut.
  if (control) server.maxRequestsPerSocket = 1
  // When allowCrossOrigin returns true, the request goes no further and doesn't reach the guard.
  server.on('request', (request, response) => {
    if (!allowCrossOrigin(request, response)) guarded(request, response)
  })
}

// Nothing is awaited between taking the ports and this point, so no request is dispatched in
// between to a server without a listener. An await added there would open that gap.
answer(identityServer, 'identity', identity.handle)
answer(applicationServer, 'application', application)

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  // With its own listener, the process ends with code 0 instead of being killed by the signal.
  process.once(signal, () => process.exit(0)) // nothing to save: answered writes are in the database
}

console.info(`
  Palvano: http://localhost:${port}

  Тренер    trainer@palvano.test
  Клиент    client@palvano.test
  Пароль    palvano-demo
`)
