import { runAsUnsafeWork } from '../unsafeWork'
import { uploadViaXhr } from './browserTransport'
import { isStagedNativeFile, type UploadInput, type UploadToGrantOptions } from './types'

/** The one way of a file into the object storage; no automatic reload interrupts it. */
export function uploadToGrant(file: UploadInput, options: UploadToGrantOptions): Promise<void> {
  return runAsUnsafeWork(async () => {
    if (!isStagedNativeFile(file)) return uploadViaXhr(file, options)
    const { uploadViaNativePlugin } = await import('./native')
    return uploadViaNativePlugin(file, options)
  })
}
