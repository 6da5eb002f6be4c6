/** Compares as JSON, so the order of fields matters. */
export const isSame = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other)

const isNothing = (value: unknown): boolean =>
  value === undefined || value === null || (Array.isArray(value) && value.length === 0)

/** Compares stored content: an absent field, null and an empty list are the same there. */
export function isSameContent(one: unknown, other: unknown): boolean {
  if (isNothing(one) || isNothing(other)) return isNothing(one) && isNothing(other)
  if (!one || !other || typeof one !== 'object' || typeof other !== 'object') return one === other
  const names = new Set([...Object.keys(one), ...Object.keys(other)])
  return [...names].every((name) => isSameContent(Reflect.get(one, name), Reflect.get(other, name)))
}
