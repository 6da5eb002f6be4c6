declare const built: unique symbol

/** A path in which every id is one segment, whatever it holds. */
export type Path = string & { readonly [built]: true }

/** Paths made by `pathTo`, and those written out: an id can't have found its way in unseen. */
export type SafePath<Text extends string> = string extends Text ? Path : Text

/** Addresses drop "." and "..", however they are encoded, and no record has such an id. */
const toSegment = (id: string): string =>
  encodeURIComponent(/^\.\.?$/.test(id) ? id.replaceAll('.', '%2E') : id)

/**
 * Writes ids into a path: pathTo`clients/${id}/notes`. What stands at its very beginning is a path
 * itself.
 */
export function pathTo(texts: TemplateStringsArray, ...ids: readonly string[]): Path {
  const hasBase = texts[0] === ''
  const parts = ids.map((id, index) => (hasBase && index === 0 ? id : toSegment(id)))
  return String.raw({ raw: texts }, ...parts) as Path
}
