/*
 * Checks how the branding form treats newer answers from the server, with and without a draft, and
 * how its values become an update. The form's slot prints whether it is dirty, so the tests read
 * that state from the page.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import type { TrainerBranding } from '@/domain/trainer'

import { toUpdate, toValues } from './branding'
import BrandingForm from './BrandingForm.vue'

const PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACw='

/**
 * `version` changes only the part after `#`, so the files get new addresses while their storage
 * keys stay the same.
 */
const describe = (welcomeMessage: string, version = 1): TrainerBranding => ({
  logoKey: 'logo',
  logoUrl: `${PICTURE}#${version}`,
  primaryColor: null,
  welcomeMessage,
  photoGuide: {
    instructions: null,
    referenceImages: ['front', 'side', 'back'].map((key, order) => ({
      key,
      order,
      url: `${PICTURE}#${version}`,
    })),
    videoKey: null,
    videoUrl: null,
  },
})

test('a newer answer fills a form that nobody has changed, and new addresses change nothing', async () => {
  const form = await render(BrandingForm, {
    props: { branding: describe('Привет!') },
    slots: { default: ({ isDirty }: { isDirty: boolean }) => (isDirty ? 'Черновик' : 'Как есть') },
    global: { plugins: [createPinia(), VueQueryPlugin] },
  })
  const welcome = page.getByRole('textbox', { name: 'Приветственное сообщение' })
  await form.rerender({ branding: describe('Добрый день!', 2) })
  await expect.element(welcome).toHaveValue('Добрый день!')
  await expect.element(page.getByText('Как есть')).toBeVisible()

  // From here on there is a draft. Version 3 differs from version 2 in its addresses only, and
  // version 4 in the message too; neither may replace what was typed.
  await welcome.fill('Начнём?')
  await form.rerender({ branding: describe('Добрый день!', 3) })
  await form.rerender({ branding: describe('Здравствуйте!', 4) })
  await expect.element(welcome).toHaveValue('Начнём?')
  await expect.element(page.getByText('Черновик')).toBeVisible()
  // The server now has the very text that was typed, so nothing is left to save and the form is no
  // longer dirty.
  await form.rerender({ branding: describe('Начнём?', 5) })
  await expect.element(page.getByText('Как есть')).toBeVisible()
})

test('what is empty is sent as none, and pictures close up', () => {
  // A single space counts as a message and is sent as it is; only an empty one becomes null, as
  // the end of this test shows.
  const values = toValues(describe(' '))
  const nothing = { instructions: null, videoKey: null }
  // The colour loses its leading space and its capitals. With two of the three pictures left, the
  // order is counted anew as 0 and 1.
  expect(toUpdate({ ...values, colour: ' #C96442', imageKeys: ['front', 'back'] })).toEqual({
    logoKey: 'logo',
    primaryColor: '#c96442',
    welcomeMessage: ' ',
    photoGuide: {
      ...nothing,
      referenceImages: [
        { key: 'front', order: 0 },
        { key: 'back', order: 1 },
      ],
    },
  })
  // Instructions and video are null already, so without pictures the guide as a whole is sent as
  // null.
  const emptied = { ...values, welcomeMessage: '', imageKeys: [] }
  expect(toUpdate(emptied)).toMatchObject({ welcomeMessage: null, photoGuide: null })
})
