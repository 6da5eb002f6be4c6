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

/** How one file goes to the address of its grant. */
export interface UploadToGrantOptions {
  url: string
  method?: UploadGrant['method']
  fields?: UploadGrant['fields']
  /** As it was named to the service when it was asked for the grant. */
  contentType: string
  /** Takes whole percentages. */
  onProgress?: (percent: number) => void
  signal?: AbortSignal
}
