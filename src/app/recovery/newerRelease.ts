import { readBuildId } from './buildId'

/** Whether the server publishes a newer release, which explains a missing module. */
export async function hasNewerRelease(): Promise<boolean> {
  const buildId = readBuildId()
  try {
    const { readPublishedBuildId } = await import('./releaseMarker')
    const published = buildId && (await readPublishedBuildId(buildId))
    return Boolean(published) && published !== buildId
  } catch {
    return false
  }
}
