import { uploader } from '@/core/settings'

const RELEASE = /^\d+\.\d+\.\d+$/

/** The address of the upload component's source: of this release or, without a version, of all releases. */
export function describeSnapshot(version = '') {
  return RELEASE.test(version)
    ? {
        label: `Исходный код для версии ${version}`,
        // Releases of all platforms have tags that begin with "android".
        address: `${uploader.snapshotsUrl}/tree/android-${version}`,
      }
    : { label: 'Все снимки исходного кода', address: `${uploader.snapshotsUrl}/tags` }
}
