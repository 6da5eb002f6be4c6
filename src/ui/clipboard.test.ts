/*
 * Lets the clipboard write succeed once and fail once, and checks which toast each outcome shows
 * and that no error escapes.
 */
import { expect, test, vi } from 'vitest'

import { copyLinkToClipboard } from './clipboard'
import { toast } from './toast'

test('tells whether the link was copied and never fails', async () => {
  // The prepared result serves one call only; each further copy needs its own.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValueOnce()
  const success = vi.spyOn(toast, 'success')
  const error = vi.spyOn(toast, 'error')

  await copyLinkToClipboard('https://palvano.test/invite')
  expect(write).toHaveBeenCalledWith('https://palvano.test/invite')
  expect(success).toHaveBeenCalledWith('Ссылка скопирована')
  expect(error).not.toHaveBeenCalled()

  write.mockRejectedValueOnce(new DOMException('denied', 'NotAllowedError'))
  await copyLinkToClipboard('https://palvano.test/invite')
  expect(error).toHaveBeenCalledWith('Не удалось скопировать ссылку')
  // The spy counts both copies, so one call in total means that the failed copy reported no
  // success.
  expect(success).toHaveBeenCalledOnce()
})
