import type { QueryKey } from '@tanstack/vue-query'

type ListElements = (...parameters: never[]) => QueryKey

type KeyFunction<Elements extends ListElements> = (...parameters: Parameters<Elements>) => QueryKey

type KeyGroup<Group extends Record<string, ListElements>> = {
  [Name in keyof Group]: KeyFunction<Group[Name]>
} & { all: () => QueryKey }

/** A function for keys that begin with the prefix and go on with the elements. */
export function key<Elements extends ListElements>(
  prefix: QueryKey,
  listElements: Elements,
): KeyFunction<Elements> {
  return (...parameters) => [...prefix, ...listElements(...parameters)]
}

const toWords = (name: string): string =>
  name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)

/**
 * Keys that carry their own name: `weightTrend` of the group "progress" gives
 * ["progress", "weight-trend", …]. `all` is what every key of the group begins with.
 */
export function group<Group extends Record<string, ListElements>>(
  prefix: QueryKey,
  elements: Group,
): KeyGroup<Group> {
  const functions = Object.entries(elements).map(([name, listElements]) => [
    name,
    key([...prefix, toWords(name)], listElements),
  ])
  return { ...Object.fromEntries(functions), all: () => [...prefix] }
}

/** An optional element is left out when empty, so that the key without it covers those with it. */
export const given = (value: string | null | undefined): string[] => (value ? [value] : [])

export const nothing = (): QueryKey => []
export const id = (id: string): QueryKey => [id]
export const client = (clientId: string): QueryKey => [clientId]
export const filters = (filters: object): QueryKey => [filters]
export const page = (page: number, pageSize: number): QueryKey => [page, pageSize]
export const trainingDay = (programId: string, dayId: string): QueryKey => [programId, dayId]
export const trainingDate = (programId: string, dayId: string, date?: string): QueryKey => [
  programId,
  dayId,
  date,
]

/** The scope names zone and date of the person whose data is shown: such answers age with the day. */
export const today = (queryScope?: string | null): QueryKey => given(queryScope)
export const clientToday = (clientId: string, queryScope?: string | null): QueryKey => [
  clientId,
  ...given(queryScope),
]
