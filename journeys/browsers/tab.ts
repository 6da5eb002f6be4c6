import type { Driver } from './driver'
import { Place } from './place'

/** The browser's single tab. */
export class Tab extends Place {
  constructor(
    driver: Driver,
    finderScript: string,
    private readonly origin: string,
  ) {
    super(driver, finderScript, '')
  }

  open(path: string): Promise<void> {
    return this.driver.open(this.origin + path)
  }

  /** Sets the file of the field whose dialog the page has opened. */
  chooseFile(path: string): Promise<void> {
    return this.driver.chooseFile(path)
  }

  /** Creates a photo in the size of a phone's. */
  async drawPhoto(): Promise<Buffer> {
    const content = await this.driver.evaluate(`(() => {
      const canvas = document.createElement('canvas')
      Object.assign(canvas, { width: 3000, height: 4000 })
      canvas.getContext('2d').fillRect(0, 0, 1500, 4000)
      return canvas.toDataURL('image/jpeg').split(',')[1]
    })()`)
    return Buffer.from(String(content), 'base64')
  }
}
