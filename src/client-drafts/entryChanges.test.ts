/*
 * Checks how changes to an exercise's sets are found, joined and laid over content that another
 * device may have changed. Sets are written in shorthand, such as 'a40 b45', which read turns into
 * sets and write turns back. The changes come from comparing successive versions, as if each had
 * been queued unsent.
 */
import { expect, test } from 'vitest'

import {
  applyEntryChanges,
  findSetChanges,
  isOverwritten,
  joinEntryChanges,
  type IntroEntryContent,
} from './entryChanges'
import { emptyIntroSet } from './records'

/** "a40 b45": the sets with their ids and weights, in order. */
const read = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((set, index) => ({
      ...emptyIntroSet(index + 1),
      id: set.slice(0, 1),
      weight: Number(set.slice(1)),
    }))
const write = ({ sets }: Pick<IntroEntryContent, 'sets'>): string =>
  sets.map(({ id, weight }) => `${id}${weight}`).join(' ')
const contentOf = (text: string) => ({ sets: read(text), note: null })
/** The exercise before and after each change. */
type Versions = [string, ...string[]]
/**
 * Compares each version with the one before it; the first has none in versions and is compared
 * with former. At least one version must follow former, since reduce has no initial value.
 */
const changesOf = ([former, ...versions]: Versions) =>
  versions
    .map(
      (version, index) => findSetChanges(read(versions[index - 1] ?? former), read(version)) ?? {},
    )
    .reduce(joinEntryChanges)

// The columns are the stored sets, this device's versions and the result. With 'b45' stored and
// a40 changed to a42, the deleted set returns at the end: 'b45 a42'.
test.each<[string, string, Versions, string]>([
  ['one is added on both', 'a40 b45', ['a40', 'a40 c50'], 'a40 b45 c50'],
  ['another one is changed', 'a40 b47', ['a40 b45', 'a42 b45'], 'a42 b47'],
  [
    'the first one is deleted, and the next one changed',
    'a40 b45 c50',
    ['a40 b45', 'b46'],
    'b46 c50',
  ],
  ['a deleted one was deleted there, too', 'b45', ['a40 b45', 'b45'], 'b45'],
  ['a changed one was deleted there', 'b45', ['a40 b45', 'a42 b45'], 'b45 a42'],
  ['several changes wait', 'b45', ['', 'a4', 'a40', 'a40 c5', 'a40 c50'], 'b45 a40 c50'],
  ['a waiting one is deleted', 'b45', ['b45', 'b45 a40 c50', 'b45 c50'], 'b45 c50'],
  ['one is emptied and filled again', 'a40 b45', ['a40 b45', 'a40', 'a40 b47'], 'a40 b47'],
])('sets of two devices when %s', (_, stored, versions, expected) => {
  const result = applyEntryChanges(contentOf(stored), changesOf(versions))
  expect(write(result)).toBe(expected)
  expect(result.sets.map(({ setNumber }) => setNumber)).toEqual(result.sets.map((_, i) => i + 1))
})

// In the second row a42 was set here but a40 is stored again, so the change is lost. A stored a44
// differs from both and counts as a later change.
test.each([
  ['a40', 'a40 b45', 'a40 c50', true],
  ['a40', 'a42', 'a40 c50', true],
  ['a40 b45', 'a40', 'a40 b45 c50', true],
  ['a40', 'a40 b45', 'a40 b45 c50', false],
  ['a40', 'a42', 'a44', false],
  ['a40', 'a42', 'a42', false],
])('after %s became %s here, %s is overwritten: %s', (before, here, after, expected) => {
  const changes = changesOf([before, here])
  expect(isOverwritten(changes, contentOf(before), contentOf(after))).toBe(expected)
})
