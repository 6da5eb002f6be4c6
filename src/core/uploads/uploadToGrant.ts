/*
 * Sends a browser file over XHR and a staged one through the native plugin, all inside
 * `runAsUnsafeWork`.
 */
import { runAsUnsafeWork } from '../unsafeWork'
import { uploadViaXhr } from './browserTransport'
import { isStagedNativeFile, type UploadInput, type UploadToGrantOptions } from './types'

/** Use this for all uploads: it prevents automatic reloads meanwhile. */
export function uploadToGrant(file: UploadInput, options: UploadToGrantOptions): Promise<void> {
  return runAsUnsafeWork(async () => {
    if (!isStagedNativeFile(file)) return uploadViaXhr(file, options)
    // Imported on demand, so an upload of a browser file doesn't load the native transport from
    // here.
    const { uploadViaNativePlugin } = await import('./native')
    return uploadViaNativePlugin(file, options)
  })
}
