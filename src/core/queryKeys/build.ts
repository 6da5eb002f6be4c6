import type { QueryKey } from '@tanstack/vue-query'

type ListElements = (...parameters: never[]) => QueryKey

type KeyFunction<Elements extends ListElements> = (...parameters: Parameters<Elements>) => QueryKey

type KeyGroup<Group extends Record<string, ListElements>> = {
  [Name in keyof Group]: KeyFunction<Group[Name]>
} & { all: () => QueryKey }

/** Creates a function for keys with this prefix. */
export function key<Elements extends ListElements>(
  prefix: QueryKey,
  listElements: Elements,
): KeyFunction<Elements> {
  return (...parameters) => [...prefix, ...listElements(...parameters)]
}

const toWords = (name: string): string =>
  name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)

/**
 * Builds keys from names: `weightTrend` of the group "progress" becomes ["progress", "weight-trend", …].
 * `all` is the common prefix of the group.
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

/** Leaves out an empty element, so that the shorter key is a prefix of the longer ones. */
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

/** `queryScope` contains the person's time zone and date, so a new day has a new key. */
export const today = (queryScope?: string | null): QueryKey => given(queryScope)
export const clientToday = (clientId: string, queryScope?: string | null): QueryKey => [
  clientId,
  ...given(queryScope),
]
