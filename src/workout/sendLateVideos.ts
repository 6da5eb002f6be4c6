import type { QueryClient } from '@tanstack/vue-query'
import { ref, watch } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { apiClient } from '@/core/http'
import { getIdentitySignal } from '@/core/identityChange'
import { requestOutboxSync } from '@/core/outbox'
import { mediaApi, MediaUploadCategory } from '@/core/uploads'
import { forgetFile, keepFile, listKeptFiles, type KeptFile } from '@/core/uploads/keptFiles'
import { useAuthStore } from '@/identity/authStore'
import { storeLateFile } from '@/media/stagedFiles'

import { isDraftKey, readExercisePlace } from './drafts/storage'
import { lateVideos, markLateVideos } from './lateVideos'
import { WORKOUT_PATHS } from './paths'
import { refreshWorkouts } from './results/staleKeys'
import { attachVideos, findStoredCounterpart } from './results/storedCounterpart'

/** Gives the day of the result that the video has joined; nothing as long as there is none. */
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
  await requestOutboxSync() // the result may wait here as well
  const stored = await findStoredCounterpart(apiClient, {
    path: WORKOUT_PATHS[scope].results,
    body,
  })
  if (!stored) return undefined
  await attachVideos(apiClient, stored.path, body)
  await forgetFile(film.stagedId)
  return { scope, programId, trainingDayId }
}

/** Those of whoever is signed in. */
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
    /* eslint-disable no-await-in-loop -- a phone has one line, and they are large */
    const late = await listLate()
    lateVideos.value = late.map(({ place }) => place)
    const film = late.find(({ stagedId }) => !tried.has(stagedId))
    if (!film || status.value !== 'online') return
    tried.add(film.stagedId)
    const day = await joinResult(film).catch(() => undefined) // another time
    if (day) refreshWorkouts(queryClient, day)
    /* eslint-enable no-await-in-loop */
  }
}

const marks = ref(0)
let startedFor: QueryClient | undefined

/** Videos that had no connection when their exercise was recorded join its result once they can. */
export function startLateVideos(queryClient: QueryClient): void {
  if (startedFor === queryClient) return
  startedFor = queryClient
  const auth = useAuthStore()
  const { status } = useConnectivity()
  let running: Promise<void> | undefined
  function send(): void {
    running ??= sendAll(queryClient)
      .catch(() => undefined) // the next occasion tries again
      .finally(() => (running = undefined))
  }
  watch([() => auth.durableAuthorizationScopeId, status, marks], send, { immediate: true })
}

/** What has arrived is part of the result already. */
const isStored = ({ upload }: KeptFile): boolean => upload?.end?.name === 'completed'

/** Whether there are any. */
export async function markLate(place: string): Promise<boolean> {
  const films = (await listKeptFiles()).filter((film) => film.place === place && !isStored(film))
  await Promise.all(films.map((film) => keepFile({ ...film, isLate: true })))
  if (films.length > 0) marks.value += 1
  return films.length > 0
}
