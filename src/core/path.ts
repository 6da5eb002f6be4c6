declare const built: unique symbol

/** A path with encoded ids: no id can add segments or a query. */
export type Path = string & { readonly [built]: true }

/** Accepts literal texts and results of `pathTo`, but no strings built by hand. */
export type SafePath<Text extends string> = string extends Text ? Path : Text

/** "." and ".." are encoded twice: URLs would resolve them even when they are encoded once. */
const toSegment = (id: string): string =>
  encodeURIComponent(/^\.\.?$/.test(id) ? id.replaceAll('.', '%2E') : id)

/**
 * Encodes ids: pathTo`clients/${id}/notes`. A value at the very beginning is a path, and stays as it is.
 */
export function pathTo(texts: TemplateStringsArray, ...ids: readonly string[]): Path {
  const hasBase = texts[0] === ''
  const parts = ids.map((id, index) => (hasBase && index === 0 ? id : toSegment(id)))
  return String.raw({ raw: texts }, ...parts) as Path
}
