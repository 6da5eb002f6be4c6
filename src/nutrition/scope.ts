import type { QueryKey } from '@tanstack/vue-query'
import { injectLocal, provideLocal } from '@vueuse/core'
import { computed, toRef, type InjectionKey, type MaybeRefOrGetter, type Ref } from 'vue'

import type { LocalDate } from '@/core/dates'
import { pathTo, type Path } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'

/**
 * The differences between a client's own diary, a trainer's own, and a client's as their trainer sees it.
 */
export interface DiaryScope {
  paths: {
    /** The API path of days and entries. */
    diary: Path
    /** The API path for searching foods. */
    foods: Path
  }
  /** Sent with searches that a trainer makes for a client. */
  eater: { clientId?: string }
  keys: {
    /** The common prefix of all days' keys. */
    days: QueryKey
    day: (date: LocalDate, timeZone: string) => QueryKey
    search: (term: string) => QueryKey
  }
  /** Queries to read again after a change of the diary. */
  stale: readonly QueryKey[]
  /** Whether a correction changes the food for everybody, or makes a copy for its owner. */
  correction: 'catalog' | 'ownerCopy'
  /** The toast after an entry was deleted. */
  deletionNotice?: string
}

/** People's own diaries also have favourites and own foods. */
export interface OwnDiaryScope extends DiaryScope {
  /** Whether the owner may mark days as training days. */
  canSetDayType: boolean
  paths: DiaryScope['paths'] & { ownFoods: Path }
  keys: DiaryScope['keys'] & {
    topUsed: (limit: number) => QueryKey
    favorites: () => QueryKey
    custom: () => QueryKey
  }
}

const { diary, favorites, custom, search, self, trainer } = queryKeys.food

/** A client's own diary. */
export const clientScope: OwnDiaryScope = {
  paths: { diary: pathTo`my/food-diary`, foods: pathTo`my/food`, ownFoods: pathTo`my/food` },
  eater: {},
  keys: {
    days: [...diary.all(), 'day'],
    day: diary.day,
    search: (term) => search(term, 1),
    topUsed: diary.topUsed,
    favorites,
    custom,
  },
  stale: [diary.all()],
  correction: 'ownerCopy',
  canSetDayType: false,
}

/** A trainer's own diary. */
export const selfScope: OwnDiaryScope = {
  paths: {
    diary: pathTo`my-training/food-diary`,
    foods: pathTo`my/food`,
    ownFoods: pathTo`my-training/food`,
  },
  eater: {},
  keys: {
    days: [...self.all(), 'day'],
    day: self.day,
    search: (term) => search(term, 1),
    topUsed: self.topUsed,
    favorites: self.favorites,
    custom: self.custom,
  },
  stale: [self.all()],
  correction: 'catalog',
  deletionNotice: 'Запись удалена',
  canSetDayType: true,
}

/** A client's diary as their trainer sees it. `queryScope` holds the client's time zone and date. */
export const trainerScope = (clientId: string, queryScope: string): DiaryScope => ({
  paths: { diary: pathTo`food-diary/clients/${clientId}`, foods: pathTo`food` },
  eater: { clientId },
  keys: {
    days: [...trainer.all(), 'day', clientId],
    day: (date) => trainer.day(clientId, date, queryScope),
    search: (term) => trainer.search(clientId, term, 1),
  },
  stale: [
    trainer.all(),
    diary.all(),
    ['food-diary', 'week-adherence', clientId],
    trainer.summary(clientId),
  ],
  correction: 'catalog',
})

const scopeKey: InjectionKey<Readonly<Ref<DiaryScope>>> = Symbol('food diary')

/** Pass a ref or getter: the page stays mounted when a trainer goes on to the next client. */
export const provideDiaryScope = (scope: MaybeRefOrGetter<DiaryScope>): void =>
  provideLocal(scopeKey, toRef(scope))

export function useDiaryScope(): Readonly<Ref<DiaryScope>> {
  const scope = injectLocal(scopeKey)
  if (!scope) throw new Error('Outside of a food diary')
  return scope
}

export const isOwnDiary = (scope: DiaryScope): scope is OwnDiaryScope => 'ownFoods' in scope.paths

/** Can be called in any diary; reading the value throws in a client's diary opened by a trainer. */
export function useOwnDiaryScope(): Readonly<Ref<OwnDiaryScope>> {
  const scope = useDiaryScope()
  return computed(() => {
    if (!isOwnDiary(scope.value)) throw new Error("Trainers don't keep foods for their clients")
    return scope.value
  })
}
