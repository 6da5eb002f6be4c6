const CHUNK_ERROR =
  /Failed to fetch dynamically imported module|Importing a module script failed|error loading dynamically imported module|ChunkLoadError|Load failed|Unable to preload CSS/i

/** A part of the application could not be fetched, as opposed to one that is broken. */
export function isChunkLoadError(error: unknown): boolean {
  return CHUNK_ERROR.test(error instanceof Error ? error.message : String(error ?? ''))
}
