import { runAsUnsafeWork } from '../unsafeWork'
import { uploadViaXhr } from './browserTransport'
import type { UploadToGrantOptions } from './types'

/** The one way of a file into the object storage; no automatic reload interrupts it. */
export function uploadToGrant(file: File, options: UploadToGrantOptions): Promise<void> {
  return runAsUnsafeWork(() => uploadViaXhr(file, options))
}
