/*
 * Checks how the rows of the drafts list come from two sources: the service's answer and the
 * copies on the device. The first test merges copies into an answer, the second searches all that
 * is known when there is none. Rows are compared as name and status, so the status 'old' shows
 * that the listed row was kept.
 */
import { expect, test } from 'vitest'

import { listKnownDrafts, mergeDrafts } from './draftList'
import { newClientDraft, toClientDraftListItem } from './records'

const draftOf = (firstName: string, createdOnUtc: string) => ({
  ...newClientDraft(firstName, { firstName, lastName: null }),
  createdOnUtc,
})
const anna = draftOf('Анна', '2030-05-01')
const boris = draftOf('Борис', '2030-05-02')
const vera = draftOf('Вера', '2030-05-03')
const copyOf = (draft: typeof anna, changedAt: number) =>
  [draft.id, { draft, changedAt, unqueued: [], revision: 1 }] as const

const listed = { items: [toClientDraftListItem({ ...anna, statusName: 'old' })], totalCount: 7 }
const name = ({ items }: typeof listed) => items.map(({ id, statusName }) => `${id} ${statusName}`)

test('the device adds what waits, and what is newer than the answer', () => {
  // The answer was asked for at 10. Anna's copy dates from 5, so her listed row stays; Boris's
  // from 20 is newer, but must match the search. Vera's is old, yet her sync state lists her even
  // for 'анн'.
  const merge = (searchTerm: string) =>
    mergeDrafts(
      listed,
      10,
      { searchTerm },
      {
        copies: new Map([copyOf(anna, 5), copyOf(boris, 20), copyOf(vera, 5)]),
        syncStates: new Map([[vera.id, 'failed']]),
      },
    )
  expect(name(merge(''))).toEqual(['Вера В работе', 'Борис В работе', 'Анна old'])
  expect(name(merge('анн'))).toEqual(['Вера В работе', 'Анна old'])
  expect(merge('анн')).toMatchObject({ totalCount: 7, items: [{ localSyncState: 'failed' }, {}] })
})

test('without the service, all that is known is searched', () => {
  const device = { copies: new Map([copyOf(boris, 20)]), syncStates: new Map() }
  const find = (searchTerm: string) => name(listKnownDrafts(listed.items, { searchTerm }, device))
  expect(find('')).toEqual(['Борис В работе', 'Анна old'])
  expect(find(' БОР')).toEqual(['Борис В работе'])
  expect(find('яна')).toEqual([])
})
