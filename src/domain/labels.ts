/** Labels by id. An id that a table lacks is shown by the name that came with the record. */
export type Labels = Readonly<Record<number, string>>

const isIdOf = <Id extends PropertyKey>(
  table: Readonly<Record<Id, unknown>>,
  id: PropertyKey,
): id is Id => Object.hasOwn(table, id)

/** Undefined for ids that a later version of the service has added. */
export const findRow = <Id extends PropertyKey, Row>(
  table: Readonly<Record<Id, Row>>,
  id: PropertyKey,
): Row | undefined => (isIdOf(table, id) ? table[id] : undefined)

/** What a select control offers for a label table, in ascending order of the ids. */
export function labelOptions<Id extends number>(
  labels: Readonly<Record<Id, string>>,
): { id: Id; label: string }[] {
  return Object.keys(labels)
    .map(Number)
    .filter((id) => isIdOf(labels, id))
    .map((id) => ({ id, label: labels[id] }))
}
