/*
 * Serves a JSON manifest that describes the Android release, and the file that its download link
 * points to. The manifest takes its version from package.json and its date from the current day.
 */
import { Hono } from 'hono'

import type { AndroidReleaseManifest } from '@/domain/androidRelease'

import packageFile from '../package.json' with { type: 'json' }
import { addDays } from './dates'
import { currentDay } from './seeds'

/**
 * Used for both the manifest and the archive, so the announced size equals the number of bytes
 * sent.
 */
const FILE_SIZE = 3_000_000

/** An empty ZIP archive in place of the Android application, which isn't built here. */
function createPlaceholder(): Uint8Array<ArrayBuffer> {
  const archive = new Uint8Array(FILE_SIZE)
  // This record is 22 bytes long without a comment, so it starts at 2,999,978 and ends with the
  // file. Its remaining zero bytes declare zero entries.
  archive.set([0x50, 0x4b, 0x05, 0x06], FILE_SIZE - 22) // "end of central directory" record
  return archive
}

/** Published releases of the native applications. */
export const releases = new Hono()

releases.get('/manifest.json', (context) => {
  // The link is resolved against the request's URL, so it keeps the host and path under which the
  // manifest was requested.
  const manifest: AndroidReleaseManifest = {
    version: packageFile.version,
    fileSize: FILE_SIZE,
    releaseDate: addDays(currentDay(), -9),
    downloadUrl: new URL('palvano.apk', context.req.url).href,
    changelog: [
      'Тренировки открываются без сети',
      'Таймер отдыха виден на экране блокировки',
      'Исправлена загрузка длинных видео',
    ],
    openSource: [{ name: 'Vue', license: 'MIT', sourceUrl: 'https://github.com/vuejs/core' }],
  }
  return context.json(manifest, 200, { 'Cache-Control': 'no-cache' })
})

releases.get('/palvano.apk', (context) =>
  context.body(createPlaceholder(), 200, {
    'Content-Type': 'application/vnd.android.package-archive',
  }),
)
