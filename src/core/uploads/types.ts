/** Permission to upload one file directly to the object storage. */
export interface UploadGrant {
  uploadUrl: string
  /** Default: "PUT". */
  method?: 'POST' | 'PUT'
  /** Form fields, which must precede the file. */
  fields?: Record<string, string>
  /** The storage key, by which later requests refer to the file. */
  key: string
}

export interface UploadGrantRequest {
  fileName: string
  contentType: string
  sizeBytes: number
}

/** A video or audio file in the native shell's storage, which the page can't read. */
export interface StagedFile extends Pick<File, 'name' | 'size' | 'type'> {
  stagedId: string
  /** The file belongs to a stored draft, so its upload continues without the page. */
  isKept: boolean
}

export type UploadInput = File | StagedFile

export const isStagedNativeFile = (file: UploadInput): file is StagedFile => 'stagedId' in file

export interface UploadToGrantOptions {
  url: string
  /** The grant's storage key. */
  key: string
  method?: UploadGrant['method']
  fields?: UploadGrant['fields']
  /** Must be the one with which the grant was requested. */
  contentType: string
  /** Called with whole percentages. */
  onProgress?: (percent: number) => void
  signal?: AbortSignal
}
