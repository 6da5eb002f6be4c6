import type { Account } from '../data/accounts'
import type { Store } from '../store'
import * as accountDeletion from './accountDeletion'
import * as announcements from './announcements'
import * as authorization from './authorization'
import * as bodyWeights from './bodyWeights'
import * as branding from './branding'
import * as checkIns from './checkIns'
import * as clientCheckInTemplates from './clientCheckInTemplates'
import * as clientDrafts from './clientDrafts'
import * as clients from './clients'
import * as clientStatus from './clientStatus'
import * as consents from './consents'
import * as demo from './demo'
import * as feedback from './feedback'
import { createRoutes, problem } from './http'
import * as measurements from './measurements'
import * as my from './my'
import * as myDailyFigures from './myDailyFigures'
import * as myDashboard from './myDashboard'
import * as myNotifications from './myNotifications'
import * as notifications from './notifications'
import * as nutritionPlans from './nutritionPlans'
import * as photos from './photos'
import { answerError, asTransaction, idempotent, identify, signedInOnly } from './pipeline'
import * as programs from './programs'
import * as safety from './safety'
import * as search from './search'
import * as strengthProgress from './strengthProgress'
import * as telegram from './telegram'
import * as trainerProfile from './trainerProfile'
import * as uploads from './uploads'
import * as workoutResults from './workoutResults'

const publicVersion1 = [
  accountDeletion.publicRoutes,
  authorization.publicRoutes,
  consents.publicRoutes,
  telegram.publicRoutes,
]

const version1 = [
  accountDeletion.routes,
  authorization.routes,
  uploads.routes,
  clientCheckInTemplates.routes,
  clients.routes,
  clientDrafts.routes,
  clientStatus.routes,
  my.routes,
  myDailyFigures.routes,
  myDashboard.routes,
  myNotifications.routes,
  programs.routes,
  announcements.routes,
  bodyWeights.routes,
  branding.routes,
  checkIns.routes,
  consents.routes,
  demo.routes,
  feedback.routes,
  measurements.routes,
  notifications.routes,
  nutritionPlans.routes,
  photos.routes,
  safety.routes,
  search.routes,
  strengthProgress.routes,
  telegram.routes,
  trainerProfile.routes,
  workoutResults.routes,
]

const version2: (typeof version1)[number][] = []

export function createApi(store: Store, findAccount: (accessToken: string) => Account | undefined) {
  const api = createRoutes()
  api.onError(answerError)
  api.use(asTransaction(store), identify(findAccount), idempotent)
  for (const routes of publicVersion1) api.route('/v1.0', routes)
  api.use(signedInOnly)
  for (const routes of version1) api.route('/v1.0', routes)
  for (const routes of version2) api.route('/v2.0', routes)
  api.all('*', () => {
    throw problem(404, { detail: 'Такого адреса нет' })
  })
  return api
}
