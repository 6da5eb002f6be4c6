import { isRecord } from '../isRecord'

/** Fields in which a record tells its place in its list. */
const PLACES = ['order', 'displayOrder', 'sortOrder', 'setNumber']

/**
 * Sorts all lists of an answer whose records tell their place: the service may send them in any order. Changes
 * the answer itself, which nobody else has yet.
 */
export function putInPlace<Answer>(answer: Answer): Answer {
  if (Array.isArray(answer)) {
    const list: unknown[] = answer
    if (!isRecord(list[0])) return answer // texts, numbers or the cells of a table
    const place = PLACES.find((name) =>
      list.every((item) => isRecord(item) && typeof item[name] === 'number'),
    )
    if (place) answer.sort((a, b) => a[place] - b[place])
    list.forEach(putInPlace)
  } else if (isRecord(answer)) Object.values(answer).forEach(putInPlace)
  return answer
}
