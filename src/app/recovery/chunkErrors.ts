const CHUNK_ERROR =
  /Failed to fetch dynamically imported module|Importing a module script failed|error loading dynamically imported module|ChunkLoadError|Load failed|Unable to preload CSS/i

/** Whether a module couldn't be loaded, as opposed to an error in its code. */
export function isChunkLoadError(error: unknown): boolean {
  return CHUNK_ERROR.test(error instanceof Error ? error.message : String(error ?? ''))
}
