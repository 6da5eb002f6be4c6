import type { Driver } from './driver'
import { Place } from './place'

/** The only tab of a browser. */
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

  /** For the field that the page has just opened. */
  chooseFile(path: string): Promise<void> {
    return this.driver.chooseFile(path)
  }

  /** As large as a phone makes it. */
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
