/** The worker's release. The build inserts this constant at the top of the script. */
declare const RELEASE: {
  buildId: string
  /** URLs of the stored files. Files without a content hash in their name get one as a query string. */
  files: string[]
  /** Stored only after their first use. */
  largeFiles: string[]
}

export const release = RELEASE

export const allFiles = [...release.files, ...release.largeFiles]

const addresses = new Map(allFiles.map((address) => [address.replace(/\?.*/, ''), address]))

/** The URL under which a file of this release is stored. */
export const findAddress = (path: string): string | undefined => addresses.get(path)

/** Whether the store may have the file, also one of an earlier release. */
export const isKept = (path: string): boolean => path.startsWith('/assets/') || addresses.has(path)
