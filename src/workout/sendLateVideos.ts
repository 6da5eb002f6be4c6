import type { QueryClient } from '@tanstack/vue-query'
import { ref, watch } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { apiClient } from '@/core/http'
import { getIdentitySignal } from '@/core/identityChange'
import { inTurn } from '@/core/inTurn'
import { onDelivery, requestOutboxSync } from '@/core/outbox'
import { mediaApi, MediaUploadCategory } from '@/core/uploads'
import { forgetFile, keepFile, listKeptFiles, type KeptFile } from '@/core/uploads/keptFiles'
import { useAuthStore } from '@/identity/authStore'
import { dropStagedFiles, storeLateFile } from '@/media/stagedFiles'

import { isDraftKey, readExercisePlace } from './drafts/storage'
import { lateVideos, markLateVideos } from './lateVideos'
import { WORKOUT_PATHS } from './paths'
import { refreshWorkouts } from './results/staleKeys'
import { attachVideos, findStoredCounterpart } from './results/storedCounterpart'

/** Uploads a video and attaches it to its result. Undefined while the service has no such result. */
async function joinResult(film: KeptFile) {
  const place = readExercisePlace(film.place)
  if (!place) return undefined
  const { mode: scope, programId, dayId: trainingDayId, date, entryId } = place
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
  if (!stored) return undefined
  await attachVideos(apiClient, stored.path, body)
  await forgetFile(film.stagedId)
  return { scope, programId, trainingDayId }
}

/** The waiting videos of the signed-in person. */
async function listLate(): Promise<KeptFile[]> {
  const owner = useAuthStore().durableAuthorizationScopeId
  const late = (await listKeptFiles()).filter(({ isLate }) => isLate)
  markLateVideos(late.length > 0)
  return late.filter(({ place }) => owner && isDraftKey(owner, place))
}

async function sendAll(queryClient: QueryClient): Promise<void> {
  const { status } = useConnectivity()
  const tried = new Set<string>()
  for (;;) {
    /* eslint-disable no-await-in-loop -- large files: one upload at a time */
    const late = await listLate()
    lateVideos.value = late.map(({ place }) => place)
    const film = late.find(({ stagedId }) => !tried.has(stagedId))
    if (!film || status.value !== 'online') return
    tried.add(film.stagedId)
    const day = await joinResult(film).catch(() => undefined) // tried again later
    if (day) refreshWorkouts(queryClient, day)
    /* eslint-enable no-await-in-loop */
  }
}

const marks = ref(0)
let startedFor: QueryClient | undefined

/** Uploads videos that had no connection when their exercise was recorded, and attaches them. */
export function startLateVideos(queryClient: QueryClient): void {
  if (startedFor === queryClient) return
  startedFor = queryClient
  const auth = useAuthStore()
  const { status } = useConnectivity()
  const sendInTurn = inTurn(sendAll)
  const send = (): void => void sendInTurn(queryClient).catch(() => undefined) // the next event tries again
  watch([() => auth.durableAuthorizationScopeId, status, marks], send, { immediate: true })
  onDelivery(send) // a video may be uploaded before its result
}

/** A completed upload is already attached to the result. */
const isStored = ({ upload }: KeptFile): boolean => upload?.end?.name === 'completed'

const listWaiting = async (place: string): Promise<KeptFile[]> =>
  (await listKeptFiles()).filter((film) => film.place === place && !isStored(film))

/** Whether a video of the exercise waits on the device for its upload. */
export const hasWaitingVideo = (place: string | undefined): Promise<boolean> =>
  listWaiting(place ?? '').then(
    (films) => films.length > 0,
    () => false, // the device keeps no files
  )

/** Removes the videos of an exercise that wasn't done. */
export async function dropWaitingVideos(place: string | undefined): Promise<void> {
  await dropStagedFiles(place ?? '').catch(() => undefined) // they are removed after a month
}

async function follow(queryClient: QueryClient, place: string): Promise<void> {
  const films = await listWaiting(place)
  if (films.length === 0) return
  await Promise.all(films.map((film) => keepFile({ ...film, isLate: true })))
  marks.value += 1
  startLateVideos(queryClient)
}

/** Called when an exercise is recorded: videos not uploaded yet join its result later. */
export function letVideosFollow(queryClient: QueryClient, place: string | undefined): void {
  if (!place) return
  follow(queryClient, place).catch((error: unknown) =>
    console.warn('[workout] videos stay behind:', error),
  )
}
