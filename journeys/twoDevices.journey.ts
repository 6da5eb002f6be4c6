/*
 * Checks that two devices can change different parts of one record without undoing each other's
 * work. An entry of `SHARED` prepares a record through the API and returns a `Shared`, which tells
 * where to open it, how either side changes it and what must be stored at the end. The loop opens
 * the page first, changes the record through the API behind its back, lets the page save, and
 * polls the stored record. The last test covers a page that can't read what is stored and has to
 * put its choice back.
 */
import type { Page } from '@playwright/test'

import type { ClientAttachment } from '@/domain/attachment'
import type { CheckinTemplate, CheckinTemplateSummary } from '@/domain/checkin'
import type { Exercise, ExercisePage } from '@/domain/exercise'
import type { NutritionPlan } from '@/domain/nutrition'
import { defaultPrescriptionForType } from '@/domain/prescription'
import type { ProgramPlan } from '@/domain/program'
import type { QuestionnaireTemplate } from '@/domain/questionnaire'
import type { TrainerBranding } from '@/domain/trainer'

import { findClient, readBody } from './support/answers'
import { expect } from './support/journey'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn } from './support/signIn'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Takes the last such button in the document, so that a form which comes after another one is the
 * one saved.
 */
const save = (page: Page) => button(page, 'Сохранить').last().click()

async function choose(page: Page, select: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: select }).first().click()
  await page.getByRole('option', { name: option }).click()
}

/** A record that another device changes while it is open here. */
interface Shared {
  /**
   * Opened in the browser before either side makes its change.
   */
  address: string
  /**
   * Brings up the form while the record is still unchanged. Left out where the page needs no such
   * step, or where `change` opens the form itself.
   */
  open?: (page: Page) => Promise<void>
  /**
   * Runs once the page has loaded, so the page doesn't learn of it from its first load.
   */
  changeElsewhere: () => Promise<unknown>
  change: (page: Page) => Promise<void>
  /**
   * Polled after the change on the page. It may give undefined as long as the record isn't found.
   */
  read: () => Promise<object | undefined>
  /**
   * Names the changes of both sides. Fields that aren't listed are not compared.
   */
  expected: Record<string, unknown>
}

/**
 * Makes a new program with a single day, which is why `readDay` can take the first one. The
 * address names the client and not the program.
 */
async function createProgram(trainer: Session) {
  const clientId = await findClient(trainer, { searchTerm: 'Дорохов' })
  const program = { clientId, name: 'Весна', splitId: 5, weeks: 4, startDate: '2030-06-01' }
  const id = await readBody<string>(trainer.post('programs/from-scratch', program))
  const day = { name: 'Ноги', dayOfWeek: 1, timesPerWeek: null }
  const dayId = await readBody<string>(trainer.post(`programs/${id}/days`, day))
  const read = () => readBody<ProgramPlan>(trainer.get(`programs/${id}`))
  const readDay = async () => (await read()).trainingDays[0]
  return { address: `/clients/${clientId}/program`, id, day, dayId, read, readDay }
}

/**
 * The keys end up in the titles of the tests. The values are functions, so a record is prepared
 * inside its own test and with that test's session.
 */
const SHARED: Record<string, (trainer: Session) => Promise<Shared>> = {
  async 'an exercise, which got a film and a new name'(trainer) {
    const name = 'Приседания с паузой'
    const find = async (searchTerm: string) => {
      const path = `exercises?${new URLSearchParams({ searchTerm })}`
      return (await readBody<ExercisePage<Exercise>>(trainer.get(path))).items[0]
    }
    const { id, muscleGroups = [], equipmentTypeId, description } = (await find(name)) ?? {}
    const muscleGroupIds = muscleGroups.map((group) => group.id)
    // What the exercise had before either change. The other device sends it along unchanged, so
    // its request still carries the old description, which the page then replaces.
    const content = { muscleGroupIds, equipmentTypeId, description }
    const elsewhere = {
      name: 'Медленный присед',
      videoUrl: 'https://rutube.ru/video/1',
      videoKey: null,
    }
    return {
      address: '/exercises',
      async open(page) {
        await page.getByRole('searchbox').fill(name)
        const exercise = page.getByRole('article').filter({ hasText: name }).first()
        await exercise.hover()
        // `isVisible` answers at once, without waiting, so the card is unfolded just where it has
        // a fold that is closed.
        const fold = exercise.getByRole('button', { expanded: false })
        if (await fold.isVisible()) await fold.click()
        await button(page, 'Редактировать упражнение').click()
      },
      changeElsewhere: () => trainer.put(`exercises/${id}`, { ...content, ...elsewhere }),
      async change(page) {
        await page.getByRole('textbox', { name: 'Описание' }).fill('Две секунды внизу')
        await save(page)
      },
      // Searches for the new name, since the exercise is renamed by then. The expected `id` makes
      // sure that it is the same exercise and not another match.
      read: () => find('Медленный присед'),
      expected: { id, ...elsewhere, description: 'Две секунды внизу' },
    }
  },

  async 'a brand'(trainer) {
    const path = 'trainers/me/branding'
    const read = () => readBody<TrainerBranding>(trainer.get(path))
    const { logoKey, welcomeMessage } = await read()
    // The logo and the message are sent back as they were read, so among these three fields the
    // other device changes the colour alone. The page must keep that colour when it saves its
    // message.
    const elsewhere = { logoKey, primaryColor: '#123456' }
    return {
      address: '/settings?section=branding',
      changeElsewhere: () => trainer.put(path, { ...elsewhere, welcomeMessage, photoGuide: null }),
      async change(page) {
        await page.getByRole('textbox', { name: 'Приветственное сообщение' }).fill('Начнём?')
        await save(page)
      },
      read,
      expected: { ...elsewhere, welcomeMessage: 'Начнём?' },
    }
  },

  async 'a template of check-ins'(trainer) {
    const templates = await readBody<CheckinTemplateSummary[]>(trainer.get('check-in-templates'))
    // The address of the page needs the bare id, which is the part after the slash:
    // `check-in-templates/7` gives `7`.
    const path = `check-in-templates/${templates.find(({ name }) => name === 'Отчёт за месяц')?.id}`
    return {
      address: `/checkin-templates/${path.split('/')[1]}`,
      changeElsewhere: () => trainer.put(`${path}/measurement-points`, { measurementPoints: [2] }),
      async change(page) {
        await page.getByRole('textbox', { name: 'Название поля' }).first().fill('Вес утром')
        await save(page)
      },
      // Reduces the template to the two parts that change: the label of the first field, set on
      // the page, and the points, set elsewhere. Arrays must match in length too, so point 2 has
      // to be the sole one.
      async read() {
        const { fields, ...template } = await readBody<CheckinTemplate>(trainer.get(path))
        const pointIds = template.measurementPoints.map(({ pointId }) => pointId)
        return { label: fields[0]?.label, pointIds }
      },
      expected: { label: 'Вес утром', pointIds: [2] },
    }
  },

  async 'a questionnaire'(trainer) {
    const templates = 'questionnaires/templates'
    const questions = [{ text: 'Опыт', typeId: 1, required: true, order: 1 }]
    const id = await readBody<string>(trainer.post(templates, { name: 'Старт', questions }))
    const path = `${templates}/${id}`
    return {
      address: `/questionnaires/${id}`,
      // Replaces the list of questions, while the page changes just the name. If the page sent
      // back the questions it had loaded, "Опыт" would return in place of "Стаж".
      changeElsewhere: () =>
        trainer.put(path, { name: 'Старт', questions: [{ ...questions[0], text: 'Стаж' }] }),
      async change(page) {
        await page.getByRole('textbox', { name: 'Название анкеты' }).fill('Начало')
        await save(page)
      },
      read: () => readBody<QuestionnaireTemplate>(trainer.get(path)),
      expected: { name: 'Начало', questions: [{ text: 'Стаж' }] },
    }
  },

  async 'the targets of a client'(trainer) {
    const path = `nutrition-plans/${await findClient(trainer, { searchTerm: 'Ковалёва' })}`
    // Read before either change, so that the page can raise the protein by 5 whatever it was: 120
    // would become 125. The other device repeats these targets and adds those for training days.
    const { calories, protein, fat, carbs } = await readBody<NutritionPlan>(trainer.get(path))
    const targets = { calories, protein, fat, carbs }
    const trainingDayMacros = { calories: 2600, protein: 160, fat: 80, carbs: 310 }
    return {
      address: `/clients/${path.split('/')[1]}/nutrition`,
      open: (page) => button(page, 'Изменить КБЖУ').click(),
      changeElsewhere: () => trainer.put(`${path}/macros`, { ...targets, trainingDayMacros }),
      async change(page) {
        await page
          .getByLabel('Белки (г)')
          .first()
          .fill(`${protein + 5}`)
        await save(page)
      },
      read: () => readBody<NutritionPlan>(trainer.get(path)),
      expected: { ...targets, protein: protein + 5, trainingDayMacros },
    }
  },

  async 'a file of a client'(trainer) {
    const clientId = await findClient(trainer, { searchTerm: 'Дорохов' })
    const path = `clients/${clientId}/attachments`
    const read = async () => (await readBody<ClientAttachment[]>(trainer.get(path)))[0]
    return {
      address: `/clients/${clientId}/history`,
      // The page uploads the file itself and then opens the form for renaming it, so the form is
      // filled before the other device changes the title and the note.
      async open(page) {
        await button(page, 'Загрузить файл').first().click()
        const buffer = Buffer.from('Дата;Вес\n1 мая;80')
        const file = { name: 'Вес.csv', mimeType: '', buffer }
        await page.getByRole('dialog').locator('input[type="file"]').setInputFiles(file)
        await save(page)
        await button(page, 'Действия с файлом').click()
        await page.getByRole('menuitem', { name: 'Переименовать' }).click()
      },
      // The file's id isn't known until the page has uploaded it, so it is looked up here. Both
      // sides set the title: the page saves later and wins, while the note that it didn't touch
      // stays.
      async changeElsewhere() {
        await trainer.patch(`${path}/${(await read())?.id}`, { title: 'Вес', note: 'До мая' })
      },
      async change(page) {
        await page.getByLabel('Название').fill('Взвешивания')
        await save(page)
      },
      read,
      expected: { title: 'Взвешивания', note: 'До мая' },
    }
  },

  async 'the modes of a program'(trainer) {
    const { address, id, read } = await createProgram(trainer)
    return {
      address,
      // Changes the name, the split and the feedback mode. The page then sets the schedule mode
      // and must not send back the old values of the others.
      changeElsewhere: () =>
        trainer.put(`programs/${id}`, { name: 'Лето', splitId: 1, clientFeedbackModeId: 2 }),
      change: (page) => choose(page, 'Режим расписания программы', 'По частоте'),
      read,
      expected: { name: 'Лето', clientFeedbackModeId: 2, scheduleModeId: 2 },
    }
  },

  async 'a day, which got a new weekday'(trainer) {
    const { address, id, day, dayId, readDay } = await createProgram(trainer)
    return {
      address,
      // The name is repeated because the request carries the whole day; only the weekday changes,
      // from 1 to 5. The page renames the day and must leave the 5 alone.
      changeElsewhere: () => trainer.put(`programs/${id}/days/${dayId}`, { ...day, dayOfWeek: 5 }),
      async change(page) {
        await button(page, 'Действия с днём Ноги').click()
        await page.getByRole('menuitem', { name: 'Переименовать' }).click()
        await page.getByLabel('Название дня').fill('Спина')
        await page.keyboard.press('Enter')
      },
      read: readDay,
      expected: { name: 'Спина', dayOfWeek: 5 },
    }
  },

  async 'a day, which got a new name'(trainer) {
    const { address, id, day, dayId, readDay } = await createProgram(trainer)
    return {
      address,
      // The reverse of the entry above: the name changes elsewhere and the weekday on the page,
      // where Friday is stored as 5.
      changeElsewhere: () => trainer.put(`programs/${id}/days/${dayId}`, { ...day, name: 'Спина' }),
      change: (page) => choose(page, 'День недели тренировки', 'Пятница'),
      read: readDay,
      expected: { name: 'Спина', dayOfWeek: 5 },
    }
  },

  async 'a prescription'(trainer) {
    const { address, id, dayId, readDay } = await createProgram(trainer)
    const { items } = await readBody<ExercisePage<Exercise>>(
      trainer.get('exercises?exerciseTypeId=3'),
    )
    const path = `programs/${id}/days/${dayId}/exercises`
    const figures = defaultPrescriptionForType(3)
    const entry = { exerciseId: items[0]?.id, intensityTechniqueId: 0 }
    await trainer.post(path, { ...figures, ...entry })
    const findEntry = async () => (await readDay())?.exercises[0]
    // Turns an exercise that is held into one that is repeated: 2 sets of 6 to 10 and no holding
    // time.
    const repeated = { ...figures, sets: 2, repsMin: 6, repsMax: 10, holdSeconds: null }
    const sent = { ...repeated, intensityTechniqueId: 0, individualSetPrescriptions: [] }
    const { id: entryId } = (await findEntry()) ?? {}
    return {
      address,
      changeElsewhere: () => trainer.put(`${path}/${entryId}/prescription`, sent),
      // The form is opened after the change elsewhere and has to show the new figures. Waiting for
      // "Повторы" to be pressed makes sure of that before a set is added, so that 2 becomes 3 and
      // the repetitions stay.
      async change(page) {
        await button(page, 'Редактировать параметры').click()
        await expect(button(page, 'Повторы')).toHaveAttribute('aria-pressed', 'true')
        await button(page, 'Добавить подход').click()
        await save(page)
      },
      read: async () => (await findEntry())?.prescription,
      expected: { sets: 3, repsMin: 6, holdSeconds: null },
    }
  },
}

for (const [what, prepare] of Object.entries(SHARED)) {
  test(`two devices change ${what}: both changes stay`, async ({ page, signIn: startSession }) => {
    const { address, open, changeElsewhere, change, read, expected } = await prepare(
      await startSession('trainer'),
    )
    await signIn(page, 'trainer@palvano.test')
    await page.goto(address)
    await open?.(page)
    // Waits until the page has finished loading. If the other device were quicker, the page would
    // start with the new values and the test would prove nothing.
    await page.waitForLoadState('networkidle')
    await changeElsewhere()
    await change(page)
    // Clicking doesn't wait for the record to be stored, so it is read until both changes are
    // there.
    await expect.poll(read).toMatchObject(expected)
  })
}

test('a mode that can’t be changed, as nothing tells what is stored, goes back to what it was', async ({
  page,
  signIn: startSession,
}) => {
  const { address, id } = await createProgram(await startSession('trainer'))
  await signIn(page, 'trainer@palvano.test')
  await page.goto(address)
  const mode = page.getByRole('combobox', { name: 'Режим расписания программы' })
  await expect(mode).toHaveText('По дням недели')
  // Makes the next reading of the program fail, once. It is set after the page has shown the mode,
  // or loading the page would use it up.
  const refusal = { method: 'GET', path: `/api/*/programs/${id}`, status: 500, times: 1 }
  await page.request.post('/_control/faults', { data: refusal })
  await choose(page, 'Режим расписания программы', 'По частоте')
  // The message comes first, because the old mode is also shown before the choice is made and
  // would prove nothing on its own.
  await expect(page.getByText('Не удалось обновить расписание')).toBeVisible()
  await expect(mode).toHaveText('По дням недели')
  // The fault is used up by now, so the same choice goes through.
  await choose(page, 'Режим расписания программы', 'По частоте')
  await expect(page.getByText('Расписание обновлено')).toBeVisible()
})
