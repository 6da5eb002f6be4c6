/*
 * Answers the shell's camera and uploader calls from memory, so a test decides when and how each
 * upload ends. A film moves from `uploads` to `ends` when it ends, and leaves `ends` when the page
 * acknowledges the event. Create it before the page makes any of these calls, since the
 * constructor registers the answers.
 */
import type { APIRequestContext } from '@playwright/test'

import { expect, type Shell } from './shell'

interface Upload {
  id: string
  url: string
  fields: Record<string, string>
  mimeType: string
}

const CONTENT = Buffer.from('\0\0\0\x18ftypmp42')

/** Simulates a phone's camera and its uploads, which continue after the application was closed. */
export class PhoneFilms {
  private readonly uploads = new Map<string, Upload>()
  /**
   * Events by their id, kept until acknowledged, so a page that missed one can still fetch it.
   */
  private readonly ends = new Map<string, object>()
  private count = 0

  constructor(
    private readonly shell: Shell,
    private readonly request: APIRequestContext,
  ) {
    // Shared by camera and gallery, so the numbers in the names never repeat within one instance.
    const take = () => {
      this.count += 1
      const name = `Видео ${this.count}.mp4`
      return { stagedId: name, name, size: CONTENT.length, mimeType: 'video/mp4' }
    }
    shell.answer('PalvanoMedia.captureVideo', take)
    shell.answer('PalvanoMedia.pickVideo', take)
    shell.answer('PalvanoUploader.uploadMultipart', (upload) => {
      this.uploads.set(String(upload.id), upload as unknown as Upload)
    })
    shell.answer('PalvanoUploader.removeUpload', ({ id }) => {
      this.uploads.delete(String(id))
    })
    shell.answer('PalvanoUploader.getPendingEvents', () => ({ events: [...this.ends.values()] }))
    shell.answer('PalvanoUploader.acknowledgeEvent', ({ eventId }) => {
      this.ends.delete(String(eventId))
    })
  }

  async expectOnTheirWay(count: number): Promise<void> {
    await expect.poll(() => this.uploads.size, 'films on their way').toBe(count)
  }

  /** Ends the oldest upload. With `isAsleep`, the page isn't told, and must ask for missed events later. */
  async end(name: 'completed' | 'failed', isAsleep = false): Promise<void> {
    // A Map keeps the order of insertion, so the first value is the oldest upload.
    const [upload] = this.uploads.values()
    if (!upload) throw new Error('No film is on its way')
    const { id, url, fields, mimeType } = upload
    if (name === 'completed') {
      const file = { name: 'film.mp4', mimeType, buffer: CONTENT }
      // A completed film is really sent with the address and fields from the page; a failed one
      // sends nothing.
      const answer = await this.request.post(url, { multipart: { ...fields, file } })
      expect(answer.ok()).toBe(true)
    }
    this.uploads.delete(id)
    const event = { id, eventId: `end of ${id}`, name, payload: { kind: 'network' } }
    // Stored before the page is told, because its acknowledgement may arrive during `tell` and
    // must find the event to delete.
    this.ends.set(event.eventId, event)
    if (!isAsleep) await this.shell.tell('PalvanoUploader.events', event)
  }

  async expectNothingLeft(): Promise<void> {
    // Polls, since acknowledgements arrive some time after the events.
    await expect.poll(() => [...this.uploads.keys(), ...this.ends.keys()]).toEqual([])
  }
}
