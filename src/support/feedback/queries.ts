import { useWrite } from '@/core/queryHooks'
import { uploadImage } from '@/media/images'

import { feedbackApi } from './api'

export interface Letter {
  subject: string
  message: string
  screenshot: File | null
}

async function send({ subject, message, screenshot }: Letter): Promise<void> {
  const { getUploadGrant: requestGrant } = feedbackApi
  const screenshotKey = screenshot && (await uploadImage(screenshot, { requestGrant }))
  await feedbackApi.create({
    subject: subject.trim() || null,
    message: message.trim(),
    screenshotKey,
  })
}

export const useSendLetter = () =>
  useWrite(send, () => [], 'Не удалось отправить. Попробуйте позже.')
