/** Permission to put one file straight into the object storage. */
export interface UploadGrant {
  uploadUrl: string
  /** Without it: "PUT". */
  method?: 'POST' | 'PUT'
  /** What a form upload must send before the file. */
  fields?: Record<string, string>
  /** Names the stored file in later writes. */
  key: string
}

export interface UploadGrantRequest {
  fileName: string
  contentType: string
  sizeBytes: number
}

/** A film or sound that only the shell can read. */
export interface StagedFile extends Pick<File, 'name' | 'size' | 'type'> {
  stagedId: string
  /** A draft waits for it, also when the page is gone. */
  isKept: boolean
}

export type UploadInput = File | StagedFile

export const isStagedNativeFile = (file: UploadInput): file is StagedFile => 'stagedId' in file

/** How one file goes to the address of its grant. */
export interface UploadToGrantOptions {
  url: string
  /** Of the grant. */
  key: string
  method?: UploadGrant['method']
  fields?: UploadGrant['fields']
  /** As it was named to the service when it was asked for the grant. */
  contentType: string
  /** Takes whole percentages. */
  onProgress?: (percent: number) => void
  signal?: AbortSignal
}
