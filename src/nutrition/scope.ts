import type { QueryKey } from '@tanstack/vue-query'
import { injectLocal, provideLocal } from '@vueuse/core'
import { computed, toRef, type InjectionKey, type MaybeRefOrGetter, type Ref } from 'vue'

import type { LocalDate } from '@/core/dates'
import { pathTo, type Path } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'

/** All that differs between those whose food diary is open; what can be done in it is the same. */
export interface DiaryScope {
  paths: {
    /** Under which days and entries lie. */
    diary: Path
    /** Under which foods are searched and looked up. */
    foods: Path
  }
  /** For whom somebody else looks foods up. */
  eater: { clientId?: string }
  keys: {
    /** Of all days, in whatever zone. */
    days: QueryKey
    day: (date: LocalDate, timeZone: string) => QueryKey
    search: (term: string) => QueryKey
  }
  /** All that tells what was eaten. */
  stale: readonly QueryKey[]
  /** Whether corrections change the card that everybody sees, or leave it and make one's own. */
  correction: 'catalog' | 'ownerCopy'
  /** What is said once an entry is gone. */
  deletionNotice?: string
}

/** People in their own diary, with the foods that they have made or marked. */
export interface OwnDiaryScope extends DiaryScope {
  /** Whether they say by themselves which days they train on. */
  canSetDayType: boolean
  paths: DiaryScope['paths'] & { ownFoods: Path }
  keys: DiaryScope['keys'] & {
    topUsed: (limit: number) => QueryKey
    favorites: () => QueryKey
    custom: () => QueryKey
  }
}

const { diary, favorites, custom, search, self, trainer } = queryKeys.food

/** Clients, for themselves. */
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

/** Trainers, for themselves. */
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

/** Trainers in the diary of a client, whose own day and time zone it goes by. */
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

/** For a page and everything on it: a trainer's may go from one client to the next. */
export const provideDiaryScope = (scope: MaybeRefOrGetter<DiaryScope>): void =>
  provideLocal(scopeKey, toRef(scope))

export function useDiaryScope(): Readonly<Ref<DiaryScope>> {
  const scope = injectLocal(scopeKey)
  if (!scope) throw new Error('Outside of a food diary')
  return scope
}

export const isOwnDiary = (scope: DiaryScope): scope is OwnDiaryScope => 'ownFoods' in scope.paths

/** What serves both may ask for it, and use it in a diary of one's own only. */
export function useOwnDiaryScope(): Readonly<Ref<OwnDiaryScope>> {
  const scope = useDiaryScope()
  return computed(() => {
    if (!isOwnDiary(scope.value)) throw new Error("Trainers don't keep foods for their clients")
    return scope.value
  })
}
