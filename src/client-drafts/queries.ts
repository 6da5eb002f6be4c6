import { keepPreviousData, useQuery } from '@tanstack/vue-query'
import { computed, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'

import { getOpsForScope } from '@/core/outbox'
import { refreshEvery, useQueryById, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { ClientDraftStatus, type ClientDraft } from '@/domain/client'
import { useWriteOwner } from '@/identity/writeOwner'

import { clientDraftsApi, type ClientDraftListParams } from './api'
import { changeCopy, readCopy } from './deviceCopies'
import { listKnownDrafts, mergeDrafts } from './draftList'
import { draftIdOfOp } from './offlineWrites'
import { describeRefusal } from './refusals'
import { useDraftCopies } from './useDraftCopies'

/** The workout may be recorded on two devices in turn. */
const REFRESH_INTERVAL = 15_000

const ignore = (): undefined => undefined

/** While a draft has unsent changes, the device's copy is newer than the service's. */
async function readDraft(
  scope: string,
  draftId: string,
  signal: AbortSignal,
): Promise<ClientDraft | null> {
  const before = await readCopy(scope, draftId).catch(ignore)
  if (before) {
    const ops = await getOpsForScope(scope)
    const isWaiting = before.unqueued.length > 0 || ops.some((op) => draftIdOfOp(op) === draftId)
    if (isWaiting) return before.draft
  }
  const askedAt = Date.now()
  const draft = await clientDraftsApi.getDraft(draftId, signal)
  await changeCopy(scope, draftId, (copy) => {
    if (copy?.revision !== before?.revision) return copy
    if (!draft) return undefined
    return { draft, changedAt: Math.max(askedAt, copy?.changedAt ?? 0), unqueued: [] }
  }).catch(ignore) // a copy that can't be stored is merely missing offline
  return draft
}

/** The device's copy of a draft, which also works offline. Null for an unknown or deleted draft. */
export function useClientDraft(draftId: RecordId) {
  const findOwner = useWriteOwner()
  const device = useDraftCopies()
  const query = useQueryById(
    draftId,
    queryKeys.clientDrafts.detail,
    (id, signal) => readDraft(findOwner().authorizationScopeId, id, signal),
    { refetchInterval: refreshEvery(REFRESH_INTERVAL), refetchOnWindowFocus: 'always' },
  )

  const data = computed(() => {
    if (!device.isRead) return undefined
    return device.copies.get(toValue(draftId) ?? '')?.draft ?? query.data.value
  })
  const refusals = computed(() =>
    device.writes
      .filter((op) => op.status === 'failed' && draftIdOfOp(op) === toValue(draftId))
      .map((op) => describeRefusal(op, data.value)),
  )

  /** A draft being corrected stays editable after the service has accepted the first correction. */
  const correctedId = ref<string | null>()
  watch(
    () => refusals.value.length > 0 && toValue(draftId),
    (id) => id && (correctedId.value = id),
    { immediate: true },
  )
  const isEditable = computed(() => {
    const { id, statusId } = data.value ?? {}
    if (statusId === ClientDraftStatus.Completed) return id === correctedId.value
    return statusId === ClientDraftStatus.InProgress
  })

  return {
    ...query,
    data,
    isPaused: computed(() => device.isRead && query.isPaused.value),
    /** Refused writes with their reasons. */
    refusals,
    /** False after the intro's completion, except for corrections of refused data. */
    isEditable,
  }
}

/** The service's list, combined with newer drafts on the device. */
export function useClientDrafts(params: MaybeRefOrGetter<ClientDraftListParams>) {
  const device = useDraftCopies()
  const query = useQuery(() => {
    const current = { ...toValue(params) }
    return {
      queryKey: queryKeys.clientDrafts.list(current),
      queryFn: ({ signal }) => clientDraftsApi.getDrafts(current, signal),
      placeholderData: keepPreviousData,
    }
  })

  const data = computed(() => {
    if (!device.isRead) return undefined
    const { data: answer, isPlaceholderData, dataUpdatedAt, isFetching, isPaused } = query
    const search = toValue(params)
    if (answer.value && !isPlaceholderData.value) {
      return mergeDrafts(answer.value, dataUpdatedAt.value, search, device)
    }
    if (isFetching.value && !isPaused.value && answer.value) {
      // The former answer, with what is only on this device.
      return mergeDrafts(answer.value, Infinity, search, device)
    }
    const known = listKnownDrafts(answer.value?.items ?? [], search, device)
    return known.totalCount > 0 ? known : undefined
  })

  return {
    ...query,
    data,
    isPaused: computed(() => device.isRead && query.isPaused.value),
  }
}
