import { uploader } from '@/core/settings'

const RELEASE = /^\d+\.\d+\.\d+$/

/** Where the source of the uploader lies: that of this release, or of all where it is not known. */
export function describeSnapshot(version = '') {
  return RELEASE.test(version)
    ? {
        label: `Исходный код для версии ${version}`,
        // Tagged alike for all platforms.
        address: `${uploader.snapshotsUrl}/tree/android-${version}`,
      }
    : { label: 'Все снимки исходного кода', address: `${uploader.snapshotsUrl}/tags` }
}
