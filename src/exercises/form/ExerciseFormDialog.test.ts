import { afterEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { createFile, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import { filmedSquat } from '../exercise.fixture'
import ExerciseFormDialog from './ExerciseFormDialog.vue'
import { toFormValues, type ExerciseFormValues } from './values'

const onSubmit = vi.fn<(values: ExerciseFormValues) => void>()
const onOpen = vi.fn<(open: boolean) => void>()
const button = (name: string) => page.getByRole('button', { name, exact: true })
const nameField = page.getByRole('textbox', { name: 'Название' })
const events = { onSubmit, 'onUpdate:open': onOpen }

afterEach(() => vi.unstubAllGlobals())

test('a new exercise needs a name, and cardio has no muscle groups', async () => {
  const mode: 'create' | 'edit' = 'create'
  const props = { open: true, mode, isPending: false, ...events }
  const screen = await render(ExerciseFormDialog, { props })
  await nameField.fill('   ')
  await expect.element(button('Создать')).toBeDisabled()
  await nameField.fill(' Бег ')
  await button('Ягодицы').click()
  await button('Грудь').click()
  await button('Штанга').click()
  await button('Штанга').click()
  await button('Создать').click()
  expect(onSubmit.mock.lastCall?.[0]).toMatchObject({
    name: 'Бег',
    muscleGroupIds: [13, 1],
    equipmentTypeId: null,
  })

  await button('Кардио').click()
  await expect.element(page.getByText('Мышечные группы')).not.toBeInTheDocument()
  await userEvent.type(nameField, '{Enter}')
  expect(onSubmit.mock.lastCall?.[0]).toMatchObject({ muscleGroupIds: [], exerciseTypeId: 2 })
  await button('Мобильность').click()
  await expect.element(page.getByRole('group', { name: 'Работающие зоны' })).toBeVisible()
  await expect.element(button('Грудь')).toHaveAttribute('aria-pressed', 'true')

  await screen.rerender({ isPending: true })
  await userEvent.keyboard('{Escape}')
  expect(onOpen).not.toHaveBeenCalled()
  await screen.rerender({ isPending: false })
  await button('Отмена').click()
  expect(onOpen.mock.lastCall).toEqual([false])
  await screen.rerender({ open: false })
  await screen.rerender({ open: true })
  await expect.element(nameField).toHaveValue('')
})

test('an uploaded video stays until there is another one or a link', async () => {
  const { auth } = await startFakeUploadService()
  const uploads = startFakeStorage()
  const savedKey = async () => {
    await button('Сохранить').click()
    return onSubmit.mock.lastCall?.[0].videoKey
  }
  const initialValues = toFormValues(filmedSquat)
  const existingExercise = filmedSquat
  const props = { open: true, mode: 'edit', initialValues, existingExercise, ...events } as const
  await render(ExerciseFormDialog, { props })
  const invitation = page.getByText('Загрузите новое видео для замены')
  await expect.element(invitation).toBeVisible()
  expect(await savedKey()).toBe('video/squat.mp4')

  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {})
  const choose = async (file: File) => {
    await button('Выберите файл').click()
    await userEvent.upload(document.querySelector('input[type="file"]') ?? document.body, file)
  }
  await choose(createFile('присед.mp4', 'video/mp4', '\0\0\0\x18ftypmp42'))
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  await expect.element(button('Сохранить')).toBeDisabled()
  uploads[0]?.answer(204)
  await expect.element(invitation).not.toBeInTheDocument()
  expect(await savedKey()).toBe('files/1')

  await button('Убрать присед.mp4').click()
  expect(await savedKey()).toBe('video/squat.mp4')
  await button('Ссылка').click()
  expect(await savedKey()).toBe(null)
  await button('Загрузить').click()
  await expect.element(invitation).toBeVisible()
  expect(await savedKey()).toBe('video/squat.mp4')

  // A transfer that is given up must not keep the form waiting.
  await choose(createFile('ещё.mp4', 'video/mp4', '\0\0\0\x18ftypmp42'))
  await vi.waitFor(() => expect(uploads).toHaveLength(2))
  await button('Ссылка').click()
  expect(await savedKey()).toBe(null)
  auth.$dispose()
})
