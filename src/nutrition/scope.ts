import type { QueryKey } from '@tanstack/vue-query'
import { injectLocal, provideLocal } from '@vueuse/core'
import { toRef, type InjectionKey, type MaybeRefOrGetter, type Ref } from 'vue'

import type { LocalDate } from '@/core/dates'
import { pathTo, type Path } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'

/** All that differs between those whose food diary is open; what can be done in it is the same. */
export interface DiaryScope {
  paths: {
    /** Under which days and entries lie. */
    diary: Path
    /** Under which the foods lie that somebody has made or marked. */
    ownFoods: Path
  }
  keys: {
    /** Of all days, in whatever zone. */
    days: QueryKey
    day: (date: LocalDate, timeZone: string) => QueryKey
    topUsed: (limit: number) => QueryKey
    favorites: () => QueryKey
    custom: () => QueryKey
  }
  /** All that tells what was eaten. */
  stale: readonly QueryKey[]
}

const { diary, favorites, custom } = queryKeys.food

/** Clients, for themselves. */
export const clientScope: DiaryScope = {
  paths: { diary: pathTo`my/food-diary`, ownFoods: pathTo`my/food` },
  keys: {
    days: [...diary.all(), 'day'],
    day: diary.day,
    topUsed: diary.topUsed,
    favorites,
    custom,
  },
  stale: [diary.all()],
}

const scopeKey: InjectionKey<Readonly<Ref<DiaryScope>>> = Symbol('food diary')

/** For a page and everything on it: a trainer's may go from one client to the next. */
export const provideDiaryScope = (scope: MaybeRefOrGetter<DiaryScope>): void =>
  provideLocal(scopeKey, toRef(scope))

export function useDiaryScope(): Readonly<Ref<DiaryScope>> {
  const scope = injectLocal(scopeKey)
  if (!scope) throw new Error('Outside of a food diary')
  return scope
}
