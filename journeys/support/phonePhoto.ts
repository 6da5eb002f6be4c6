import type { Locator, Page } from '@playwright/test'

/** Presses the button, and chooses a photo in the size of a phone's. */
export async function choosePhonePhoto(page: Page, opener: Locator): Promise<void> {
  const photo = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(3000, 4000)
    canvas.getContext('2d')?.fillRect(0, 0, 1500, 4000)
    const content = await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer()
    return [...new Uint8Array(content)]
  })
  const chooser = page.waitForEvent('filechooser')
  await opener.click()
  const buffer = Buffer.from(photo)
  await (await chooser).setFiles({ name: 'IMG_2417.jpg', mimeType: 'image/jpeg', buffer })
}
