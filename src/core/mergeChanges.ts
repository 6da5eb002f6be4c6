import { isSame } from './isSame'

type Fields<Values> = readonly (keyof Values)[]

interface Versions<Values> {
  /** The values with which the person began. */
  began: Values
  /** The values of the record as it is stored now. */
  stored: Values
  /** Fields that are only valid together, and so count as one value. */
  together?: readonly Fields<Values>[]
}

/**
 * Keeps what a person has changed, and takes the rest from the stored record: another device may have
 * changed it since.
 */
export function mergeChanges<Values extends object>(
  values: Values,
  { began, stored, together = [] }: Versions<Values>,
): Values {
  const isLeftAlone = (name: string): boolean => {
    const fields = together.find((group) => group.some((field) => field === name)) ?? [name]
    return fields.every((field) => isSame(Reflect.get(values, field), Reflect.get(began, field)))
  }
  const kept = Object.entries(stored).filter(([name]) => isLeftAlone(name))
  return { ...values, ...Object.fromEntries(kept) }
}
