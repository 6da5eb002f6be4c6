/*
 * Sends a feedback letter, uploading its screenshot first because the letter has to carry the
 * storage key.
 */
import { useWrite } from '@/core/queryHooks'
import { uploadImage } from '@/media/images'

import { sendLetter } from '../sendLetter'
import { feedbackApi } from './api'
import { prepareScreenshot } from './screenshot'

export interface Letter {
  subject: string
  message: string
  screenshot: File | null
}

async function send({ subject, message, screenshot }: Letter): Promise<void> {
  const { getUploadGrant: requestGrant } = feedbackApi
  const picture = screenshot && (await prepareScreenshot(screenshot))
  // Without a screenshot, `null` passes through both steps and becomes the key.
  const screenshotKey = picture && (await uploadImage(picture, { requestGrant }))
  const letter = { subject: subject.trim() || null, message: message.trim(), screenshotKey }
  // Only this last step is wrapped, so only a lost letter gets the warning about an unconfirmed
  // sending.
  await sendLetter(() => feedbackApi.create(letter))
}

export const useSendLetter = () => useWrite({ write: send, ifLost: 'looksItself', failure: null })
