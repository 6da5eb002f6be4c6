/*
 * Builds the rows of the drafts list from the service's answer and the device's copies. With a
 * current answer, mergeDrafts lays over it only what waits or is newer; without one,
 * listKnownDrafts searches, sorts and pages everything known. Both key the rows by id, so a draft
 * appears once, and both mark rows with their sync state and put the newest first.
 */
import type { ClientDraftListItem } from '@/domain/client'

import type { ClientDraftListParams, ClientDraftPage } from './api'
import { toClientDraftListItem } from './records'
import type { useDraftCopies } from './useDraftCopies'

type Device = Pick<ReturnType<typeof useDraftCopies>, 'copies' | 'syncStates'>

const newestFirst = (a: ClientDraftListItem, b: ClientDraftListItem): number => {
  if (a.createdOnUtc === b.createdOnUtc) return 0
  return a.createdOnUtc > b.createdOnUtc ? -1 : 1
}

type Found = Pick<ClientDraftListItem, 'fullName' | 'statusId'>

/**
 * An omitted term becomes '', which every name includes, and an undefined status lets every status
 * through.
 */
function isFound(draft: Found, { searchTerm = '', statusId }: ClientDraftListParams): boolean {
  const hasStatus = statusId === undefined || draft.statusId === statusId
  return hasStatus && draft.fullName.toLowerCase().includes(searchTerm.trim().toLowerCase())
}

/** The offline list: the service's last answer and the drafts on the device. */
export function listKnownDrafts(
  listed: readonly ClientDraftListItem[],
  search: ClientDraftListParams,
  { copies, syncStates }: Device,
): ClientDraftPage {
  const { page = 1, pageSize = 20 } = search
  const own = [...copies.values()].map(({ draft }) => toClientDraftListItem(draft))
  // The device's rows come last, so for the same id they replace the listed ones.
  const known = new Map([...listed, ...own].map((item) => [item.id, item]))
  const found = [...known.values()]
    .filter((item) => isFound(item, search))
    .map((item) => withSyncState(item, syncStates))
    .sort(newestFirst)
  // Page 2 of 20 takes the indexes 20 to 39; the total is counted before this cut.
  return {
    items: found.slice((page - 1) * pageSize, page * pageSize),
    totalCount: found.length,
  }
}

const withSyncState = (
  item: ClientDraftListItem,
  syncStates: Device['syncStates'],
): ClientDraftListItem => {
  const localSyncState = syncStates.get(item.id)
  return localSyncState ? { ...item, localSyncState } : item
}

/**
 * Adds the device's newer drafts to the service's answer. Drafts with unsent changes are listed for every
 * search, so that they aren't overlooked.
 */
export function mergeDrafts(
  answer: ClientDraftPage,
  askedAt: number,
  search: ClientDraftListParams,
  { copies, syncStates }: Device,
): ClientDraftPage {
  const items = new Map(answer.items.map((item) => [item.id, item]))
  for (const copy of copies.values()) {
    const { id } = copy.draft
    const isWaiting = syncStates.has(id)
    // A listed draft is replaced even if its copy no longer matches the search, or its outdated
    // row would stay.
    const isNewer = copy.changedAt > askedAt && (items.has(id) || isFound(copy.draft, search))
    if (isWaiting || isNewer) items.set(id, toClientDraftListItem(copy.draft))
  }
  const merged = [...items.values()].map((item) => withSyncState(item, syncStates))
  return {
    items: merged.sort(newestFirst),
    totalCount: Math.max(answer.totalCount, merged.length),
  }
}
