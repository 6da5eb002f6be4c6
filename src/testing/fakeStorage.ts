/*
 * Replaces XMLHttpRequest in tests, so that a file upload can be followed and ended by hand. A
 * request joins the returned list when it is sent; the test then calls `report` for progress and
 * `answer` or `end` to finish it.
 */
import { vi } from 'vitest'

/** An upload request that the test answers. */
export class FakeUpload extends EventTarget {
  readonly upload = new EventTarget()
  readonly headers: Record<string, string> = {}
  method = ''
  url = ''
  body: unknown
  status = 0

  open(method: string, url: string): void {
    Object.assign(this, { method, url })
  }
  setRequestHeader(name: string, value: string): void {
    this.headers[name] = value
  }
  send(body: unknown): void {
    this.body = body
  }
  abort(): void {
    this.end('abort')
  }

  report(loaded: number, total: number): void {
    // A total of 0 plays an upload of unknown size.
    const progress = { lengthComputable: total > 0, loaded, total }
    this.upload.dispatchEvent(new ProgressEvent('progress', progress))
  }
  answer(status: number): void {
    // Set before the events go out, so that a `load` handler already reads the final status.
    this.status = status
    this.end('load')
  }
  end(event: 'load' | 'error' | 'abort'): void {
    this.dispatchEvent(new Event(event))
    this.dispatchEvent(new Event('loadend'))
  }
}

/** Replaces upload requests, and returns the growing list of them. */
export function startFakeStorage(onSend?: (upload: FakeUpload) => void): FakeUpload[] {
  const uploads: FakeUpload[] = []
  vi.stubGlobal(
    'XMLHttpRequest',
    class extends FakeUpload {
      override send(body: unknown): void {
        super.send(body)
        // Listed once the body is stored and before `onSend` runs, so the callback gets a complete
        // request and may answer it at once.
        uploads.push(this)
        onSend?.(this)
      }
    },
  )
  return uploads
}

/** Each letter of the content becomes one byte. */
export function createFile(name: string, type: string, content = ''): File {
  // Codes must not exceed 255, as only the low eight bits are kept: "я" is 1103 and would become
  // 79. Passing the string itself to File would encode it as UTF-8 and spoil binary content such
  // as `JPEG`.
  const bytes = Uint8Array.from(content, (letter) => letter.charCodeAt(0))
  return new File([bytes], name, { type })
}

/** A valid photo of one pixel. */
export const JPEG = atob(
  '/9j/4AAQSkZJRgABAQEAYABgAAD/2wBDAAMCAgICAgMCAgIDAwMDBAYEBAQEBAgGBgUGCQgKCgkICQkKDA8MCgsOCwkJ' +
    'DRENDg8QEBEQCgwSExIQEw8QEBD/yQALCAABAAEBAREA/8wABgAQEAX/2gAIAQEAAD8A0s8g/9k=',
)
