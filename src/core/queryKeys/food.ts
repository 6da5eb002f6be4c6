/*
 * Builds the cache keys for food and diaries under two roots. `food.all()` reaches whatever begins
 * with "food", including search, barcodes and both `diary` and `self`, but not the `trainer` keys,
 * which begin with "food-diary".
 */
import { client, clientToday, given, group, id, key, nothing } from './build'

/**
 * Shared by two groups whose prefixes keep them apart: `topUsed(5)` gives ["food", "diary",
 * "top-used", 5] in one and ["food", "self", "top-used", 5] in the other.
 */
const diary = {
  day: (date: string, timeZone?: string | null) => [date, ...given(timeZone)],
  topUsed: (limit: number) => [limit],
}

export const food = {
  ...group(['food'], { favorites: nothing, custom: nothing }),
  // The default is written into the key, so leaving out `favoritesOnly` and passing false share
  // one answer.
  search: (term: string, page: number, favoritesOnly = false) => [
    'food',
    'search',
    { term, page, favoritesOnly },
  ],
  diary: group(['food', 'diary'], diary),
  self: group(['food', 'self'], { ...diary, favorites: nothing, custom: nothing }),
  barcode: {
    all: key(['food', 'barcode'], nothing),
    byCode: key(['food', 'barcode'], id),
  },
  /** A client's diary as the trainer sees it, separate from the trainer's own diary. */
  trainer: {
    all: key(['food-diary', 'trainer'], nothing),
    day: key(
      ['food-diary', 'trainer', 'day'],
      (clientId: string, date: string, queryScope?: string | null) => [
        clientId,
        date,
        ...given(queryScope),
      ],
    ),
    weekAdherence: key(
      ['food-diary', 'week-adherence'],
      (clientId: string, fromDate: string, days = 7, queryScope?: string | null) => [
        clientId,
        fromDate,
        days,
        ...given(queryScope),
      ],
    ),
    summary: key(['food-diary', 'summary'], clientToday),
    targetHistory: key(['food-diary', 'target-history'], client),
    search: key(
      ['food-diary', 'trainer-search'],
      (clientId: string, term: string, page: number) => [clientId, term, page],
    ),
  },
}
