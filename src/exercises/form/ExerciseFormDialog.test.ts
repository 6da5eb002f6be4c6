/*
 * Drives the exercise dialog in a browser and checks the values that it hands to `save`. Clicks
 * and typing change the form, a submit calls the mock, and the last recorded call shows what would
 * be stored. The video tests follow one stored film through replacing, removing and switching to a
 * link, so their steps build on each other and must keep their order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { createFile, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import { filmedSquat, squat } from '../exercise.fixture'
import ExerciseFormDialog from './ExerciseFormDialog.vue'
import { createEmptyValues, toFormValues, type ExerciseFormValues } from './values'

const save = vi.fn<(values: ExerciseFormValues) => Promise<void>>()
const button = (name: string) => page.getByRole('button', { name, exact: true })
const nameField = page.getByRole('textbox', { name: 'Название' })

/** Saving always fails, so that the dialog stays open for another attempt. */
beforeEach(() => {
  // The rejection is expected in these tests, so the warnings are kept out of their output.
  save.mockRejectedValue(new Error('503'))
  vi.spyOn(console, 'warn').mockReturnValue()
})
afterEach(() => vi.unstubAllGlobals())

test('a new exercise needs a name, and cardio has no muscle groups', async () => {
  const props = { open: true, initialValues: createEmptyValues(), save }
  await render(ExerciseFormDialog, { props })
  await expect.element(nameField).toHaveFocus()
  // Blanks alone don't count as a name.
  await nameField.fill('   ')
  await expect.element(button('Создать')).toBeDisabled()
  await nameField.fill('Бег')
  // The second click on “Штанга” takes the choice back, hence the `null` below. The muscle groups
  // keep the order of the clicks: 13, then 1.
  for (const chip of ['Ягодицы', 'Грудь', 'Штанга', 'Штанга']) await button(chip).click()
  await button('Создать').click()
  expect(save.mock.lastCall?.[0]).toMatchObject({ muscleGroupIds: [13, 1], equipmentTypeId: null })

  await button('Кардио').click()
  await expect.element(page.getByText('Мышечные группы')).not.toBeInTheDocument()
  // Going through cardio hides the muscle groups but doesn't clear them: “Грудь” is still pressed
  // when they come back under another label.
  await button('Мобильность').click()
  await expect.element(page.getByRole('group', { name: 'Работающие зоны' })).toBeVisible()
  await expect.element(button('Грудь')).toHaveAttribute('aria-pressed', 'true')
})

test('an uploaded video stays until there is another one or a link', async () => {
  const { auth } = await startFakeUploadService()
  const uploads = startFakeStorage()
  // Saves and returns the uploaded video's key, or `null` if the link is the chosen kind. The mode
  // has to be looked at too, since the form may keep a key that won't be saved.
  const savedVideo = async () => {
    // Earlier saves are in the mock as well, so the wait is for one call more than before.
    const count = save.mock.calls.length
    await button('Сохранить').click()
    await vi.waitFor(() => expect(save).toHaveBeenCalledTimes(count + 1))
    const { videoMode, videoKey } = save.mock.lastCall?.[0] ?? {}
    return videoMode === 'upload' ? videoKey : null
  }
  const initialValues = toFormValues(filmedSquat)
  await render(ExerciseFormDialog, {
    props: { open: true, initialValues, exercise: filmedSquat, save },
  })
  const invitation = page.getByText('Загрузите новое видео для замены')
  await expect.element(invitation).toBeVisible()
  expect(await savedVideo()).toBe('video/squat.mp4')

  // Keeps the button from opening the system's file chooser; `choose` puts the file into the input
  // itself.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {})
  const choose = async (file: File) => {
    await button('Выберите файл').click()
    await userEvent.upload(document.querySelector('input[type="file"]') ?? document.body, file)
  }
  await choose(createFile('присед.mp4', 'video/mp4', '\0\0\0\x18ftypmp42'))
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  // Until the storage answers there is no key to save, so the form must wait.
  await expect.element(button('Сохранить')).toBeDisabled()
  uploads[0]?.answer(204)
  await expect.element(invitation).not.toBeInTheDocument()
  expect(await savedVideo()).toBe('files/1')

  // Removing the new file brings back the stored film, not an empty field.
  await button('Убрать присед.mp4').click()
  expect(await savedVideo()).toBe('video/squat.mp4')
  await button('Ссылка').click()
  expect(await savedVideo()).toBe(null)
  // The visit to the link must not have lost the stored film's key.
  await button('Загрузить').click()
  await expect.element(invitation).toBeVisible()
  expect(await savedVideo()).toBe('video/squat.mp4')

  // A cancelled upload must not block the form.
  await choose(createFile('ещё.mp4', 'video/mp4', '\0\0\0\x18ftypmp42'))
  await vi.waitFor(() => expect(uploads).toHaveLength(2))
  // This upload is left unanswered. `savedVideo` can only finish if the save button works again
  // after the switch.
  await button('Ссылка').click()
  expect(await savedVideo()).toBe(null)
  auth.$dispose()
})

test('“Загрузить” without a file keeps the film that another device has stored meanwhile', async () => {
  // The dialog was opened with `squat`, which has no video, while reading the stored exercise
  // yields the filmed one.
  const readStored = () => Promise.resolve(toFormValues(filmedSquat))
  const initialValues = toFormValues(squat)
  await render(ExerciseFormDialog, {
    props: { open: true, initialValues, exercise: squat, readStored, save },
  })
  await button('Загрузить').click()
  await page.getByRole('textbox', { name: 'Описание' }).fill('Две секунды внизу')
  await button('Сохранить').click()
  await vi.waitFor(() => expect(save).toHaveBeenCalled())
  // The expected values are those of the stored film, `upload` and `video/squat.mp4`; the initial
  // ones were `url` and `null`.
  const { videoMode, videoKey } = toFormValues(filmedSquat)
  expect(save.mock.lastCall?.[0]).toMatchObject({ videoMode, videoKey })
})
