/** The release that this worker belongs to: the build writes it in front of the script. */
declare const RELEASE: {
  buildId: string
  /** Addresses of what is kept. A file whose name does not change with its content has a query that does. */
  files: string[]
  /** Kept from their first use on. */
  largeFiles: string[]
}

export const release = RELEASE

export const allFiles = [...release.files, ...release.largeFiles]

const addresses = new Map(allFiles.map((address) => [address.replace(/\?.*/, ''), address]))

/** Under which address a file of this release is kept. */
export const findAddress = (path: string): string | undefined => addresses.get(path)

/** Also what pages of earlier releases ask for. */
export const isKept = (path: string): boolean => path.startsWith('/assets/') || addresses.has(path)
