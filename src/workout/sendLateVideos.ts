import type { QueryClient } from '@tanstack/vue-query'
import { useDocumentVisibility } from '@vueuse/core'
import { watch } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { createPasses, type Passes } from '@/core/createPasses'
import { isAbandoned } from '@/core/drafts'
import { ApiError, getErrorMessage } from '@/core/errors'
import { apiClient, readJson, toApiError } from '@/core/http'
import { getIdentitySignal } from '@/core/identityChange'
import { onDelivery, outboxBackoffMs, requestOutboxSync } from '@/core/outbox'
import { pathTo } from '@/core/path'
import { runUnlessHeld } from '@/core/tabLock'
import { TabsSignal } from '@/core/tabsSignal'
import { isFileRefused, mediaApi, MediaUploadCategory } from '@/core/uploads'
import {
  changeFile,
  findKeptFile,
  forgetFile,
  listKeptFiles,
  type KeptFile,
} from '@/core/uploads/keptFiles'
import type { AssignedProgram } from '@/domain/program'
import { useAuthStore } from '@/identity/authStore'
import { dropStagedFiles, forgetUpload, storeLateFile } from '@/media/stagedFiles'

import { isDraftKey, readExercisePlace } from './drafts/storage'
import { lateVideos, markLateVideos } from './lateVideos'
import { WORKOUT_PATHS } from './paths'
import { refreshWorkouts } from './results/staleKeys'
import { attachVideos, findStoredCounterpart } from './results/storedCounterpart'

const LOCK = 'palvano-late-videos'
/** 16 seconds, as a power of two: each pass already tries an upload several times. */
const SHORTEST_PAUSE = 4

const change = new TabsSignal<null>(LOCK)

/** Earlier versions uploaded a trainer's films as her own: those are uploaded anew, for the client. */
async function assignToClient(film: KeptFile, programId: string): Promise<KeptFile> {
  const reading = apiClient.get(pathTo`programs/${programId}`)
  const { clientId } = await readJson<AssignedProgram>(reading)
  await forgetUpload(film)
  await changeFile(film.stagedId, { clientId })
  return { ...film, clientId, upload: undefined }
}

/** Uploads a video and attaches it to its result. Undefined while the service has no such result. */
async function joinResult(given: KeptFile) {
  const place = readExercisePlace(given.place)
  if (!place) return undefined
  const { mode: scope, programId, dayId: trainingDayId, date, entryId } = place
  const isAssigned = scope !== 'trainer' || given.clientId !== undefined
  const film = isAssigned ? given : await assignToClient(given, programId)
  const { mimeType: contentType, size: fileSize, setNumber, clientId: targetClientId } = film
  const storageKey = await storeLateFile(film, {
    signal: getIdentitySignal(),
    requestGrant: (file) =>
      mediaApi.getUploadUrl({
        ...file,
        category: MediaUploadCategory.WorkoutVideo,
        targetClientId,
      }),
  })
  const body = {
    programId,
    trainingDayId,
    exerciseEntryId: entryId,
    recordedDate: date,
    attachmentKeys: [{ storageKey, contentType, fileSize, setNumber }],
  }
  await requestOutboxSync() // the result itself may still wait in the queue
  const stored = await findStoredCounterpart(apiClient, {
    path: WORKOUT_PATHS[scope].results,
    body,
  })
  const isWanted = (await findKeptFile(film.stagedId)) !== undefined
  if (!stored || !isWanted) return undefined
  await attachVideos(apiClient, stored.path, body)
  await forgetFile(film.stagedId)
  return { scope, programId, trainingDayId }
}

/** Shows the late videos of the signed-in person, and resolves to those that may be sent. */
async function listLate(): Promise<KeptFile[]> {
  const owner = useAuthStore().durableAuthorizationScopeId
  const late = (await listKeptFiles()).filter(
    ({ isLate, keptAt }) => isLate && !isAbandoned(keptAt),
  )
  markLateVideos(late.length > 0)
  lateVideos.value = late.filter(({ place }) => owner && isDraftKey(owner, place))
  return lateVideos.value.filter(({ refusal }) => refusal === undefined)
}

async function send(film: KeptFile, queryClient: QueryClient): Promise<void> {
  try {
    const day = await joinResult(film).catch(toApiError)
    if (day) refreshWorkouts(queryClient, day)
  } catch (error) {
    if (isFileRefused(error)) {
      const own = error instanceof ApiError ? undefined : error.message
      await changeFile(film.stagedId, { refusal: getErrorMessage(error, own) })
    }
  } finally {
    change.send(null)
  }
}

/** Tries each film once. Resolves to their number. */
async function sendAll(queryClient: QueryClient): Promise<number> {
  const { status } = useConnectivity()
  const tried = new Set<string>()
  for (;;) {
    /* eslint-disable no-await-in-loop -- large files: one upload at a time */
    const film = (await listLate()).find(({ stagedId }) => !tried.has(stagedId))
    if (!film || status.value !== 'online') break
    tried.add(film.stagedId)
    await send(film, queryClient)
    /* eslint-enable no-await-in-loop */
  }
  return tried.size
}

/** Films wait longer after each pass that has left any. Only one tab at a time sends them. */
function createFilmPasses(queryClient: QueryClient): Passes {
  const { status, onReconnect } = useConnectivity()
  let vainPasses = 0
  return createPasses({
    canBegin: () => status.value === 'online',
    async pass() {
      const count = await runUnlessHeld(LOCK, () => sendAll(queryClient))
      const isDone = (await listLate()).length === 0
      if (isDone) vainPasses = 0
      else if (count !== undefined) vainPasses += 1
      const pause = outboxBackoffMs(vainPasses + SHORTEST_PAUSE)
      const retryAt = isDone ? undefined : Date.now() + pause
      // A request during a failed pass counts: uploads often break off just when their page is shown again.
      return { count: count ?? 0, isBackingOff: false, retryAt }
    },
    onReconnect,
    intervalMs: 0,
  })
}

let passes: Passes | undefined
let startedFor: QueryClient | undefined

const showLate = (): void => void listLate().catch(() => undefined) // the device keeps no files

const request = (): void => {
  showLate() // also without a connection, when there is no pass
  passes?.request().catch(() => undefined) // the next event tries again
}

/** Uploads videos that had no connection when their exercise was recorded, and attaches them. */
export function startLateVideos(queryClient: QueryClient): void {
  if (startedFor === queryClient) return
  startedFor = queryClient
  passes?.stop()
  passes = createFilmPasses(queryClient)
  passes.start()
  showLate()
  const auth = useAuthStore()
  const visibility = useDocumentVisibility()
  watch(() => auth.durableAuthorizationScopeId, request)
  watch(visibility, (now) => now === 'visible' && request())
  change.listen(showLate)
  onDelivery(request) // a video may be uploaded before its result
}

/** Removes videos that aren't uploaded yet. */
export async function dropVideos(isMeant: (film: KeptFile) => boolean): Promise<void> {
  await dropStagedFiles(isMeant)
  change.send(null)
}

/** A completed upload is already attached to the result. */
const isStored = ({ upload }: KeptFile): boolean => upload?.end?.name === 'completed'

const listWaiting = async (place: string): Promise<KeptFile[]> =>
  (await listKeptFiles()).filter((film) => film.place === place && !film.isLate && !isStored(film))

/** Whether a video on the device is still to join the exercise's result. */
export const hasWaitingVideo = (place: string | undefined): Promise<boolean> =>
  listKeptFiles().then(
    (films) => films.some((film) => film.place === place && (film.isLate || !isStored(film))),
    () => false, // the device keeps no files
  )

/** Removes the videos of an exercise that wasn't done. */
export async function dropWaitingVideos(place: string | undefined): Promise<void> {
  await dropVideos((film) => film.place === place).catch(() => undefined) // they are removed after a month
}

async function follow(queryClient: QueryClient, place: string): Promise<void> {
  const films = await listWaiting(place)
  if (films.length === 0) return
  await Promise.all(films.map(({ stagedId }) => changeFile(stagedId, { isLate: true })))
  if (startedFor === queryClient) request()
  else startLateVideos(queryClient)
}

/** Called when an exercise is recorded: videos not uploaded yet join its result later. */
export function letVideosFollow(queryClient: QueryClient, place: string | undefined): void {
  if (!place) return
  follow(queryClient, place).catch((error: unknown) =>
    console.warn('[workout] videos stay behind:', error),
  )
}

/** Sends a refused video again, on the user's request. */
export async function retryLateVideo(film: KeptFile): Promise<void> {
  await forgetUpload(film)
  await changeFile(film.stagedId, { refusal: undefined })
  request()
}
