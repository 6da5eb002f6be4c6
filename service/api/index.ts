/*
 * Joins the features' route groups into one API under two version prefixes. `createApi` first
 * registers the shared middleware, then the public groups, the sign-in check, the other groups and
 * a catch-all. Hono runs matching handlers in the order of registration, so that order decides who
 * gets past without an account. A request goes inwards through the middleware to its handler, and
 * the answer comes back through the same steps in reverse.
 */
import type { Account } from '../accounts/accounts'
import * as accountDeletion from '../accounts/deletionRoutes'
import * as authorization from '../accounts/routes'
import * as analytics from '../analytics/routes'
import * as announcements from '../announcements/routes'
import * as attachments from '../attachments/routes'
import * as clientCheckInTemplates from '../checkIns/assignmentRoutes'
import * as myCheckIns from '../checkIns/myRoutes'
import * as myCheckInSchedules from '../checkIns/myScheduleRoutes'
import * as checkIns from '../checkIns/routes'
import * as checkInTemplates from '../checkIns/templateRoutes'
import * as clientDrafts from '../clientDrafts/routes'
import * as my from '../clients/myRoutes'
import * as clients from '../clients/routes'
import * as clientStatus from '../clients/statusRoutes'
import * as consents from '../consents/routes'
import * as dashboard from '../dashboard/routes'
import * as exercises from '../exercises/routes'
import * as feedback from '../feedback/routes'
import * as myDashboard from '../home/routes'
import * as programImports from '../imports/routes'
import * as publicInvitations from '../invitations/publicRoutes'
import * as invitations from '../invitations/routes'
import * as myNotifications from '../notifications/myRoutes'
import * as notifications from '../notifications/routes'
import * as foodAdherence from '../nutrition/adherenceRoutes'
import * as foodDiary from '../nutrition/diaryRoutes'
import * as foods from '../nutrition/foodRoutes'
import * as labels from '../nutrition/labels/routes'
import * as nutritionPlans from '../nutrition/routes'
import * as publicOnboarding from '../onboarding/publicRoutes'
import * as onboardingLinks from '../onboarding/routes'
import * as programs from '../programs/routes'
import * as dailyTargets from '../progress/dailyTargetRoutes'
import * as exerciseProgress from '../progress/exerciseRoutes'
import * as measurements from '../progress/measurementRoutes'
import * as photos from '../progress/photoRoutes'
import * as poseTemplates from '../progress/poseRoutes'
import * as bodyWeights from '../progress/weightRoutes'
import * as push from '../push/routes'
import * as questionnaires from '../questionnaires/routes'
import * as safety from '../safety/routes'
import * as search from '../search/routes'
import * as uploads from '../storage/uploadRoutes'
import type { Store } from '../store'
import * as telegram from '../telegram/routes'
import * as telemetry from '../telemetry/routes'
import * as branding from '../trainers/brandingRoutes'
import * as demo from '../trainers/demoRoutes'
import * as trainerProfile from '../trainers/profileRoutes'
import * as adHocSubstitutions from '../workouts/adHocRoutes'
import * as workoutDays from '../workouts/dayRoutes'
import * as workoutFeedback from '../workouts/feedbackRoutes'
import * as workoutFeed from '../workouts/feedRoutes'
import * as workoutHistory from '../workouts/historyRoutes'
import * as workoutLaunch from '../workouts/launchRoutes'
import * as workoutResults from '../workouts/resultRoutes'
import * as workoutSummaries from '../workouts/summaryRoutes'
import { createRoutes, problem } from './http'
import {
  answerError,
  asTransaction,
  idempotent,
  identify,
  refuseUnread,
  signedInOnly,
} from './pipeline'

/**
 * Registered ahead of `signedInOnly`, so their handlers also run for callers without an account,
 * and `signedInAccount` may give them undefined. Moving a group from `version1` to this list opens
 * it to everyone.
 */
const publicVersion1 = [
  accountDeletion.publicRoutes,
  consents.publicRoutes,
  publicInvitations.publicRoutes,
  publicOnboarding.publicRoutes,
  telegram.publicRoutes,
  telemetry.publicRoutes,
]

/**
 * Where two groups match the same method and path, the earlier one answers. Put a group with a
 * fixed word in its path before one that has a parameter in the same place.
 */
const version1 = [
  accountDeletion.routes,
  adHocSubstitutions.routes,
  authorization.routes,
  uploads.routes,
  attachments.routes,
  clientCheckInTemplates.routes,
  clients.routes,
  clientDrafts.routes,
  clientStatus.routes,
  my.routes,
  myCheckIns.routes,
  myCheckInSchedules.routes,
  myDashboard.routes,
  myNotifications.routes,
  nutritionPlans.routes, // must come first: the next routes take any word here for a program's id
  programImports.routes,
  programs.routes,
  push.routes,
  analytics.routes,
  announcements.routes,
  bodyWeights.routes,
  branding.routes,
  checkIns.routes,
  checkInTemplates.routes,
  consents.routes,
  dailyTargets.routes,
  dashboard.routes,
  demo.routes,
  exerciseProgress.routes,
  exercises.routes,
  feedback.routes,
  invitations.routes,
  measurements.routes,
  notifications.routes,
  foodAdherence.routes,
  foods.firstVersion,
  onboardingLinks.routes,
  photos.routes,
  poseTemplates.routes,
  questionnaires.routes,
  safety.routes,
  search.routes,
  telegram.routes,
  trainerProfile.routes,
  workoutDays.routes,
  workoutFeed.routes,
  workoutFeedback.routes,
  workoutHistory.routes,
  workoutLaunch.routes,
  workoutResults.routes,
  workoutSummaries.routes,
]

/**
 * Mounted beside the first version and not instead of it: `foods` has a separate set of routes for
 * each prefix.
 */
const version2: (typeof version1)[number][] = [foodDiary.routes, foods.secondVersion, labels.routes]

/**
 * When `findAccount` doesn't know a token, the request goes on as one without an account. Public
 * routes still answer it, and the refusal with 401 is left to `signedInOnly`.
 */
export function createApi(store: Store, findAccount: (accessToken: string) => Account | undefined) {
  const api = createRoutes()
  // Hono calls this where the error is thrown, so the outer middleware sees a finished answer
  // after `next()` and not an exception. `asTransaction` relies on that: it rolls back by the
  // answer's status.
  api.onError(answerError)
  // The transaction is outermost, so that a handler's changes and the stored idempotent answer are
  // kept or undone together. `identify` precedes `idempotent`, whose key contains the account's
  // id. `refuseUnread` is innermost: if a handler answers 204 but nobody has read `?x=1`, the
  // answer becomes 400, so it isn't stored for repeats and the changes are undone.
  api.use(asTransaction(store), identify(findAccount), idempotent, refuseUnread)
  for (const routes of publicVersion1) api.route('/v1.0', routes)
  // Affects just the routes registered below it, since a public handler has answered before this
  // point is reached.
  api.use(signedInOnly)
  for (const routes of version1) api.route('/v1.0', routes)
  for (const routes of version2) api.route('/v2.0', routes)
  // Has to stay last, or it would answer for the routes after it. Being registered for all
  // methods, it doesn't count as a known path in `signedInOnly`, so an unknown path gives 501 even
  // without a sign-in.
  api.all('*', () => {
    throw problem(501, { detail: 'Этот раздел ещё не готов' }) // a 404 would mean "no such record"
  })
  return api
}
