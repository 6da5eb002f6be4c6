/**
 * What one filter may hold before it becomes query parameters.
 */
type Value = string | number | boolean | null | undefined

/** Leaves out unset filters. Lists repeat their parameter. */
export function toSearchParams(
  filters: Readonly<Record<string, Value | readonly Value[]>>,
): URLSearchParams {
  const parameters = new URLSearchParams()
  for (const [name, values] of Object.entries(filters)) {
    for (const value of [values].flat()) {
      // 0 and false are sent; an empty list adds nothing, as the loop never runs.
      if (value !== undefined && value !== null && value !== '') {
        parameters.append(name, String(value))
      }
    }
  }
  return parameters
}
