/** Labels by id. An id that a table lacks is shown by the name that came with the record. */
export type Labels = Readonly<Record<number, string>>

/** What a select control offers for a label table, in ascending order of the ids. */
export function labelOptions<Id extends number>(
  labels: Readonly<Record<Id, string>>,
): { id: Id; label: string }[] {
  return Object.keys(labels)
    .map(Number)
    .filter((id): id is Id => id in labels)
    .map((id) => ({ id, label: labels[id] }))
}
