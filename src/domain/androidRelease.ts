/** Describes the latest APK; a file published beside it. */
export interface AndroidReleaseManifest {
  version: string
  /** In bytes. */
  fileSize: number
  releaseDate: string
  downloadUrl: string
  changelog?: string[]
  openSource?: { name: string; license: string; sourceUrl: string }[]
}
