/*
 * Walks through the screens of visitors, clients and trainers and expects `listViolations` to find
 * nothing on them. A scan sees only what is on the screen at that moment, so tests wait for a text
 * or role that shows that the content has loaded, and provoke error messages on purpose to have
 * them scanned too. `checkPages` serves screens with an address, `checkOpened` dialogs and menus
 * behind a button, and both end in `check`. Violations are collected, whereas a text or button
 * that fails to appear stops the test.
 */
import type { Page } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'
import type { SelfTrainingProgram } from '@/domain/program'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { listViolations } from './support/listViolations'
import { openSection } from './support/progressSection'
import { Session } from './support/session'
import { test as shellTest } from './support/shell'
import { signIn, skipTour } from './support/signIn'
import { BENCH, press, startWorkout } from './support/workout'

const TRAINER = 'trainer@palvano.test'

// Each test checks many screens.
test.describe.configure({ timeout: 180_000 })
// Without this a scan could meet elements in the middle of a fade. On the about page, `useReveals`
// then shows all its elements at once.
test.use({ contextOptions: { reducedMotion: 'reduce' } })

// Checks the dark theme on phones and the light one on desktops.
test.beforeEach(async ({ page, isMobile }) => {
  const theme = isMobile ? 'dark' : 'light'
  // The function runs in the page and cannot see `theme`, so the value is passed along. It runs
  // before the scripts of every document, so a theme chosen during a test is set back by the next
  // full page load.
  await page.addInitScript((value) => localStorage.setItem('palvano-theme', value), theme)
})

/** A soft assertion, so that one run reports the faults of all screens. */
async function check(page: Page, screen: string): Promise<void> {
  // Comparing with an empty list, rather than counting, puts the violations themselves into the
  // report, and `screen` tells where they were found.
  expect.soft(await listViolations(page), screen).toEqual([])
}

/** `pages` maps addresses to a text that is visible when the page is complete. */
async function checkPages(page: Page, pages: Record<string, string>): Promise<void> {
  // Entries are visited in the order written, and the last page stays open. Callers build on that:
  // the steps after a call often act on its last address.
  for (const [path, words] of Object.entries(pages)) {
    await page.goto(path)
    await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
    // The heading can be there before the data is, so the scan also waits for words from the
    // content.
    await expect(page.getByRole('main')).toContainText(words)
    await check(page, path)
  }
}

/**
 * Leaves the screen as it was, with the dialog or menu closed again, so that calls can follow one
 * another on the same page.
 */
async function checkOpened(page: Page, opener: string | RegExp, role: 'dialog' | 'menu') {
  // Some buttons exist in the document but are hidden at this screen size. They are dropped before
  // `first`, which could otherwise pick one that cannot be clicked.
  await page.getByRole('button', { name: opener }).filter({ visible: true }).first().click()
  await expect(page.getByRole(role)).toBeVisible()
  await check(page, String(opener))
  await page.keyboard.press('Escape')
  // The next opener may lie beneath, and a dialog that is still closing would be taken for the
  // next one.
  await expect(page.getByRole(role)).toBeHidden()
}

test('everybody can use the public pages', async ({ page }) => {
  await page.goto('/welcome')
  // Awaited by its button, as `checkPages` would demand a level 1 heading and a `main`.
  await expect(page.getByRole('button', { name: 'Войти' })).toBeVisible()
  await check(page, '/welcome')
  await checkPages(page, {
    '/about/': 'Твой случай',
    '/privacy': 'Трансграничная передача',
    '/support': 'Поддержка',
    '/account-deletion/status': 'удаления',
    '/nowhere': 'Страница не найдена',
    '/licenses': 'Веб-версия Palvano',
  })
  await page.getByRole('heading', { name: 'Лицензии других компонентов' }).click()
  await page.getByText(/^vue-router \d|, vue-router \d/).click()
  await check(page, 'licenses of others')
})

test('everybody can become a client', async ({ page }) => {
  await page.goto('/invite/ruslan')
  await expect(page.getByText('Это приглашение уже принято')).toBeVisible()
  await check(page, 'used invitation')
  await page.goto('/invite/polina')
  // The address is incomplete and the phone number is left out, so Enter brings up error messages
  // for the scan.
  await page.getByLabel('Email').fill('polina')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Введите номер телефона')).toBeVisible()
  await check(page, 'invitation')

  await page.goto('/join/marina')
  await page.getByLabel('Имя').fill('Екатерина')
  await page.getByLabel('Email').fill('katya@mail.test')
  // Labels are matched by parts and in any case, so «Пароль» alone would also fit «Повторите
  // пароль». The full name with `exact` leaves one field.
  await page.getByLabel('Пароль *', { exact: true }).fill('Palvano-demo-1')
  await page.getByLabel('Повторите пароль').fill('Palvano-demo-1')
  await page.getByLabel('Телефон').fill('+7 921 555-30-18')
  await check(page, 'join: account')
  await page.getByRole('button', { name: 'Далее' }).click()
  await expect(page.getByRole('heading', { name: 'Инструкция от тренера' })).toBeVisible()
  await check(page, 'join: photos')
  await checkOpened(page, /^Увеличить пример/, 'dialog')
  await page.getByRole('button', { name: 'Далее' }).click()
  await expect(page.getByRole('checkbox', { name: 'Гантели' })).toBeVisible()
  await check(page, 'join: questions')
})

test('everybody can train', async ({ page }) => {
  await startWorkout(page)
  await press(page, BENCH, 'Выполнено')
  // Shows that the press has been counted before the rest is started.
  await expect(page.getByText('1/6')).toBeVisible()
  await page
    .getByRole('button', { name: /^Запустить отдых/ })
    .first()
    .click()
  await expect(page.getByRole('timer')).toBeVisible()
  await check(page, 'workout')
  await checkOpened(page, 'Открыть таймер отдыха', 'dialog')
  await page.getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  await check(page, 'finished workout')
  // `/c/training` has to be last, because the click after this call chooses a training day on it.
  await checkPages(page, {
    '/c': 'Записать вес',
    '/c/training/history': 'с результатом',
    '/c/training/feedback': 'кг ×',
    '/c/profile': 'Написать тренеру',
    '/c/notifications': 'Тренер ответил',
    '/c/training': 'Выберите тренировку',
  })
  await page.getByRole('button', { name: /^Низ A/ }).click()
  await expect(page.getByRole('heading', { level: 1, name: 'Низ A' })).toBeVisible()
  await check(page, 'training day')
  await checkOpened(page, 'Результаты', 'dialog')
})

test('everybody can scan food', async ({ page }) => {
  await signIn(page, 'client@palvano.test')
  await page.goto('/c/nutrition')
  await page.getByRole('button', { name: 'Добавить в перекус' }).click()
  await page.getByRole('button', { name: 'Сканировать штрих-код' }).click()
  await page.getByRole('button', { name: 'Ввести цифры вручную' }).click()
  // The keys go to whatever has the focus, so the field must take it when it opens. These digits
  // fail the checksum, which brings the message to scan.
  await page.keyboard.type('123')
  await page.keyboard.press('Enter')
  await expect(page.getByText('контрольная сумма не сходится')).toBeVisible()
  await check(page, 'barcode')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Сканер КБЖУ' }).click()
  await expect(page.getByText('Сессия защищена')).toBeVisible()
  await check(page, 'label')
})

test('everybody can write down what they eat', async ({ page }) => {
  await signIn(page, 'client@palvano.test')
  await checkPages(page, { '/c/nutrition': 'Завтрак' })
  await page.getByRole('button', { name: 'Предыдущий день' }).click() // today's diary may still be empty
  await checkOpened(page, /^Изменить количество/, 'dialog')
  // The scan needs no wait of its own: `checkOpened` has already found a button that changes an
  // amount, so the day's food is loaded.
  await check(page, 'a full day')
  await checkOpened(page, 'Выбрать дату', 'dialog')
  await checkOpened(page, /^Перенести в другой приём пищи/, 'menu')
  await page.getByRole('button', { name: 'Добавить в ужин' }).click()
  await page.getByRole('searchbox').fill('творог')
  // The pattern stops before the ending, so it fits both «избранное» and «избранного», whichever
  // the button says.
  const marks = page.getByRole('button', { name: /избранно/ })
  await expect(marks.first()).toBeVisible()
  await check(page, 'food search')
  await page.getByRole('button', { name: 'Свой продукт' }).click()
  await page.getByRole('button', { name: 'Создать продукт' }).click()
  await expect(page.getByText('Введите название')).toBeVisible()
  await check(page, 'own food')
  await page.keyboard.press('Escape')
  // Other list items may be on the screen, so only those with a favourites button count as food.
  // The first button inside opens the amount.
  await page.getByRole('listitem').filter({ has: marks }).getByRole('button').first().click()
  // 0 lies just below the permitted range of 1 to 5000. The message appears once Tab leaves the
  // field.
  await page.getByLabel('Количество, г').fill('0')
  await page.keyboard.press('Tab')
  await expect(page.getByText('Укажите количество от 1 до 5000')).toBeVisible()
  await check(page, 'amount of food')
})

test('everybody can follow their progress', async ({ page, isMobile }) => {
  await signIn(page, 'client@palvano.test')
  await checkPages(page, { '/c/progress': 'Среднее 7 записей' })
  // Pairs a section with words that show that its content is there. «сесси» lacks its ending,
  // because that depends on the number before it.
  for (const [section, words] of [
    ['Замеры', 'Удалить последний замер'],
    ['Сила', 'Макс. повторения'],
    ['Кардио', 'Самый длинный сет'],
    ['Мобильность', 'сесси'],
  ] as const) {
    // Phones choose the section from a list, desktops with buttons, so the way there differs while
    // the scan is the same.
    if (isMobile) {
      await page.getByRole('combobox', { name: 'Раздел прогресса' }).click()
      await page.getByRole('option', { name: section }).click()
    } else await page.getByRole('button', { name: section, exact: true }).click()
    await expect(page.getByRole('main')).toContainText(words)
    // The chart and history of a measurement are folded away at first and would be missing from
    // the scan.
    if (section === 'Замеры') {
      await page
        .getByRole('button', { name: /^График и история/ })
        .first()
        .click()
    }
    await check(page, section)
  }
})

test('everybody can check in', async ({ page, request }) => {
  // The ids of the check-ins are not known beforehand, so a second session asks the API for them,
  // apart from the one in the browser.
  const client = await Session.start(request, 'client@palvano.test')
  const checkins = await readBody<Checkin[]>(client.get('my/check-ins'))
  // Gives `undefined` if no check-in has the status, and the address would then end in that word.
  // The client's data must hold a reviewed and a pending one.
  const idOf = (status: string) => checkins.find((checkin) => checkin.status === status)?.id
  await signIn(page, 'client@palvano.test')
  await checkPages(page, { [`/c/checkin/${idOf('reviewed')}`]: 'Ваши данные' })
  await page.goto(`/c/checkin/${idOf('pending')}`)
  await page.getByLabel('Вес утром натощак').fill('62,4')
  for (const words of ['1 / 6', '2 / 6', '3 / 6', '4 / 6']) {
    await expect(page.getByText(words)).toBeVisible()
    await check(page, `check-in ${words}`)
    // Step 4 stays open for the loop below, which fills in 8 there, 7 on step 5 and «Хорошо» on
    // step 6. The third click then leads to the overview.
    if (words !== '4 / 6') await page.getByRole('button', { name: 'Далее' }).click()
  }
  for (const answer of ['8', '7', 'Хорошо']) {
    // Relies on a single text box per step: with two, the locator would be ambiguous and fail.
    await page.getByRole('textbox').fill(answer)
    await page.getByRole('button', { name: 'Далее' }).click()
  }
  await expect(page.getByRole('heading', { name: 'Обзор и отправка' })).toBeVisible()
  await check(page, 'check-in to send')
})

test('everybody can see their progress', async ({ page }) => {
  await signIn(page, 'dmitry@palvano.test')
  await checkPages(page, { '/c/progress': 'История веса' })
  for (const section of ['Замеры', 'Сила', 'Кардио', 'Мобильность', 'Фото']) {
    await openSection(page, section)
    // Waits until the last loading sign is gone. A section that shows none passes at once.
    await expect(page.getByRole('status', { name: /^Загрузка/ })).toHaveCount(0)
    await check(page, section)
  }
  await page.getByRole('button', { name: 'Сравнение' }).click()
  await check(page, 'photos side by side')
  await page.getByRole('button', { name: 'Поделиться коллажем' }).click()
  await expect(page.getByAltText('Превью коллажа')).toBeVisible()
  await check(page, 'collage')
})

test('everybody can look after clients', async ({ page }) => {
  await signIn(page, TRAINER)
  // Some words depend on the test data, such as the 12 signals. Sections of the settings differ
  // only in the query, so each is listed with its own. `/onboarding-links` is last because the two
  // openers after the call are found there.
  await checkPages(page, {
    '/': 'Ждут проверки',
    '/analytics': 'За последние 30 дней',
    '/results': 'Выполнено',
    '/redflags': '12 сигналов',
    '/nutrition-guide': 'Цели КБЖУ',
    '/clients/at-risk': 'Найдено',
    '/checkin-templates/new': 'Точки замеров',
    '/checkin-templates': 'Отчёт за месяц',
    '/questionnaires/new': 'Добавить вопрос',
    '/questionnaires': 'Стартовая анкета',
    '/notifications': 'Новый чек-ин',
    '/settings': 'Нет изменений',
    '/settings?section=appearance': 'Тёмная',
    '/settings?section=demo-client': 'Пересоздать демо',
    '/settings?section=consents': 'версия',
    '/settings?section=about': 'Версия',
    '/settings?section=account': 'Сохранятся',
    '/settings?section=poses': 'Спереди',
    '/settings?section=notifications': 'Push-уведомления',
    '/settings?section=telegram': 'Новый клиент присоединился',
    '/clients': 'Тамара Гвоздева',
    '/onboarding-links': 'Заявки из Telegram',
  })
  await checkOpened(page, 'Создать ссылку', 'dialog')
  await checkOpened(page, /^QR-код/, 'dialog')
  await checkPages(page, { '/settings?section=branding': 'Фото-гайд' })
  await checkOpened(page, 'Предпросмотр', 'dialog')
  await page.goto('/clients')
  await checkOpened(page, /^Действия с клиентом/, 'menu')
  await checkOpened(page, /^Уведомления/, 'dialog')
  await page.goto('/')
  await page.getByRole('link', { name: 'Сергей Мельников' }).first().click()
  await expect(page.getByRole('img', { name: 'Спереди' })).toBeVisible()
  await check(page, 'check-in')
  await checkOpened(page, 'Открыть фото Спереди', 'dialog')
  await page.getByRole('button', { name: 'Назад к чек-инам' }).click()
  await page.getByRole('button', { name: 'Добавить' }).click()
  await expect(page.getByRole('main')).toContainText('Первый чек-ин')
  await check(page, 'check-ins')
  await page.getByRole('link', { name: 'Анкета' }).click()
  await expect(page.getByRole('main')).toContainText('Данные клиента')
  await check(page, 'answers')
  await page.goBack()
  // The address of a check-in contains an id that the test does not know, so it is read from the
  // link before `/submit` is added.
  const review = await page
    .getByRole('link', { name: /Отправлен/ })
    .first()
    .getAttribute('href')
  await checkPages(page, { [`${review}/submit`]: 'Замеры (см)' })
})

test('everybody can begin with a tour, a checklist and their own training', async ({
  page,
  request,
}) => {
  const path = '*/in-app-announcements/claim'
  // 204 means an answer without content, so no announcement appears on top of the welcome. It must
  // be set before signing in.
  await request.post('/_control/faults', { data: { path, status: 204 } })
  await signIn(page, 'trainer2@palvano.test')
  await expect(page.getByRole('alertdialog')).toBeVisible()
  await check(page, 'welcome')
  await page.getByRole('button', { name: 'Начать тур' }).click()
  await page.getByRole('button', { name: 'Далее' }).click()
  await expect(page.getByRole('dialog', { name: 'Чек-лист начала работы' })).toBeVisible()
  await check(page, 'tour')
  await page.reload()
  await skipTour(page)
  await page.getByRole('button', { name: /^Развернуть онбординг/ }).click()
  await check(page, 'checklist')

  await page.goto('/self-training')
  const question = page.getByRole('dialog', { name: 'Согласие на обработку данных о здоровье' })
  await expect(question).toBeVisible()
  await check(page, 'consent about health')
  await question.getByRole('button', { name: 'Даю согласие' }).click()
  // `checkOpened` expects a single dialog. If this one were still there, its locator would find
  // two and fail.
  await expect(question).toBeHidden()
  await checkOpened(page, 'Выбрать программу', 'dialog')
})

test('everybody can train between two clients', async ({ page }) => {
  await signIn(page, TRAINER)
  await checkPages(page, { '/self-training': 'Последний раз' })
  // Unfolds the earlier programs, whose buttons the next two calls open.
  await page.getByRole('button', { name: 'История программ' }).click()
  await checkOpened(page, /^Результаты/, 'dialog')
  await checkOpened(page, /^Сменить/, 'dialog')
  await page.getByRole('button', { name: /^Толкай/ }).click()
  await expect(page.getByRole('article').first()).toBeVisible()
  await check(page, 'own workout')
  await checkPages(page, { '/self-training/progress': 'Среднее 7 записей' })
  await page.getByRole('button', { name: 'Замеры' }).click()
  await page.getByRole('button', { name: 'Настроить' }).click()
  await check(page, 'own measurements')
  await checkPages(page, {
    '/self-training/food-diary': 'За день',
    '/self-training/nutrition': 'Цели на день',
  })
  await checkOpened(page, 'Редактировать макросы', 'dialog')
  await checkOpened(page, 'Как я веду дневник', 'dialog')
})

test("everybody can follow a client's progress", async ({ page, request }) => {
  const trainer = await Session.start(request, TRAINER)
  await signIn(page, TRAINER)
  // The address needs the client's id, which is looked up by surname through the API.
  const card = `/clients/${await findClient(trainer, { searchTerm: 'Ковалёва' })}`
  await checkPages(page, { [`${card}/progress`]: 'Ср. за 7 дн.' })
  for (const opener of ['Изменить', 'Записать вес', 'Записать замеры', 'Загрузить']) {
    await checkOpened(page, opener, 'dialog')
  }
})

test('everybody can enter new clients', async ({ page }) => {
  await signIn(page, TRAINER)
  await page.goto('/clients/invite')
  const goOn = () => page.getByRole('button', { name: 'Далее' }).click()
  /** Checks the step with its error message, too. */
  const checkStep = async (fault: string) => {
    // Expects the step to refuse: going on must bring up `fault` and not the next step. Call it
    // while something is still missing.
    await goOn()
    // Several empty fields may show the same message, and without `first` the locator would be
    // ambiguous.
    await expect(page.getByText(fault).first()).toBeVisible()
    await check(page, fault)
  }
  await checkStep('Обязательное поле')
  await page.getByLabel('Имя').fill('Олег')
  await goOn()
  await check(page, 'goal')
  // Nothing is chosen for the goal, so this step must let the trainer pass. The required field is
  // on the next one.
  await goOn()
  await checkStep('Обязательное поле')
  await page.getByRole('button', { name: 'Из шаблона' }).click()
  await checkStep('Выберите шаблон')
  await page.getByRole('button', { name: 'Сушка к лету' }).click()
  await goOn()
  await checkStep('Введите число')
  await page.getByRole('spinbutton', { name: 'Калории' }).fill('2000')
  await page.getByRole('button', { name: 'Кето' }).click()
  await goOn()
  await checkStep('Выберите шаблон')
  await page.getByRole('button', { name: 'Еженедельный чек-ин' }).click()
  // Scanned before going on, because choosing the template brings the frequency into view on the
  // same step.
  await check(page, 'frequency of check-ins')
  await goOn()
  await expect(page.getByText('Сушка к лету (из шаблона)')).toBeVisible()
  await check(page, 'all about a new client')
})

test('everybody can look after what clients eat', async ({ page, request }) => {
  const trainer = await Session.start(request, TRAINER)
  const tabOf = async (searchTerm: string) =>
    `/clients/${await findClient(trainer, { searchTerm })}/nutrition`
  await signIn(page, TRAINER)
  // The clients stand for different states of the tab: no plan, a target with its adherence, and a
  // separate day of rest. The last one stays open for the rest of the test.
  await checkPages(page, {
    [await tabOf('Васильева')]: 'План питания не назначен',
    [await tabOf('Артём')]: 'Соблюдение цели',
    [await tabOf('Соколова')]: 'День отдыха',
  })
  await page.getByRole('button', { name: 'Рекомендации, добавки и вода' }).click()
  await page.getByRole('button', { name: 'История целей КБЖУ' }).click()
  await expect(page.getByText('текущая')).toBeVisible()
  await check(page, 'advice and targets')
  await checkOpened(page, 'Изменить КБЖУ', 'dialog')
  await checkOpened(page, /^Дневник:/, 'dialog')
  await checkOpened(page, 'Редактировать: Добавки', 'dialog')
  await page.getByRole('button', { name: 'Добавить за клиента' }).click()
  await page.keyboard.type('творог')
  const food = page.getByRole('button', { name: /^Творог/ }).first()
  await expect(food).toBeVisible()
  await check(page, 'food for a client')
  await food.click()
  // The same limits as in the client's own diary, but here the message comes from the attempt to
  // save.
  await page.getByLabel('Граммы').fill('0')
  await page.getByRole('button', { name: 'Записать' }).click()
  await expect(page.getByText('Укажите количество от 1 до 5000')).toBeVisible()
  await check(page, 'amount for a client')
})

test('everybody can record a first workout', async ({ page }) => {
  await signIn(page, TRAINER)
  await page.goto('/workout-launch')
  await checkOpened(page, 'Вводная тренировка', 'dialog')
  // `checkOpened` has closed the dialog after its scan, so it is opened again to be filled in.
  await page.getByRole('button', { name: 'Вводная тренировка' }).click()
  await page.getByLabel('Имя').fill('Олег')
  await page.keyboard.press('Enter')
  // Adds one exercise of each type, so that the workout scanned after the loop shows all three
  // kinds together.
  for (const [type, exercise] of Object.entries({
    Силовое: 'Жим в Хаммере под углом',
    Кардио: 'Бег на дорожке',
    Мобильность: 'Боковая планка',
  })) {
    // Without `exact`, longer names that contain this word would match as well.
    await page.getByRole('button', { name: 'Упражнение', exact: true }).click()
    await check(page, 'types of exercises')
    await page.getByRole('button', { name: type, exact: true }).click()
    await expect(page.getByRole('button', { name: exercise })).toBeVisible()
    await check(page, type)
    await page.getByRole('button', { name: exercise }).click()
    await expect(page.getByRole('dialog')).toBeHidden()
  }
  await check(page, 'intro workout')
  await page.getByRole('button', { name: 'Завершить' }).click()
  // No sets were recorded, so finishing asks first. The button in the question has the same name
  // as the one behind it, hence the search inside the question.
  const question = page.getByRole('alertdialog', { name: 'Завершить без подходов?' })
  await question.getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByText('Только просмотр')).toBeVisible()
  await check(page, 'recorded intro workout')
  await page.goto('/clients')
  await page.getByRole('tab', { name: 'Вводные' }).click()
  // Waits until both entries are listed. The number depends on the test data, so another intro
  // workout there would change it.
  await expect(page.getByRole('button', { name: 'Пригласить клиента' })).toHaveCount(2)
  await check(page, 'intro workouts')
})

test('everybody can write programs', async ({ page, request, isMobile }) => {
  const trainer = await Session.start(request, TRAINER)
  const id = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const own = await readBody<SelfTrainingProgram>(trainer.get('my-training'))
  await signIn(page, TRAINER)
  // `/programs` comes last, because the tab with the templates is opened from it.
  await checkPages(page, {
    [`/self-training/${own.id}`]: BENCH,
    '/workout-launch': 'Верх A',
    '/exercises': 'Базовая библиотека',
    '/programs/new': 'Тренировочные дни',
    '/programs': 'мезоцикл',
  })
  await page.getByRole('tab', { name: 'Шаблоны' }).click()
  await page.getByRole('link', { name: 'Акцент на ягодицы' }).click()
  await expect(page.getByRole('button', { name: 'Редактировать параметры' }).first()).toBeVisible()
  await check(page, 'template')
  await checkPages(page, {
    [`/clients/${id}/overview`]: 'Динамика веса',
    [`/clients/${id}/program`]: BENCH,
    [`/clients/${id}/history`]: 'Программа из зала.xlsx',
  })
  await checkOpened(page, 'Действия с файлом', 'menu')
  await page.getByRole('link', { name: 'Программа из прошлого зала' }).click()
  await expect(page.getByRole('gridcell', { name: 'Приседания со штангой' })).toBeVisible()
  await check(page, 'file')
  await page.goto(`/clients/${id}/program`)
  await checkOpened(page, 'Результаты тренировочного дня', 'dialog')
  // The rest concerns the table, which is tried on desktops only. Anything meant for phones must
  // come before this line.
  if (isMobile) return
  await page.getByRole('button', { name: 'Открыть таблицу' }).click()
  await expect(page.getByRole('gridcell', { name: 'Приседания со штангой' })).toBeVisible()
  await check(page, 'table')
})

// Here `signIn` is a fixture that takes a role. It hides the imported function of the same name,
// which takes a page and an email.
shellTest('everybody can renew the application', async ({ page, shell, signIn }) => {
  // The version and the session must be prepared before `launch`, because the application reads
  // them when it starts.
  shell.answer('App.getInfo', () => ({ version: '0.9.0' }))
  await shell.keepSignedIn(await signIn('trainer'))
  await shell.launch()
  await expect(page.getByText('Доступна новая версия')).toBeVisible()
  await check(page, 'newer version')
  // The button is offered in the dark theme, so this one test scans the notice in both.
  await page.getByRole('button', { name: 'Включить светлую тему' }).click()
  await check(page, 'newer version in the light')
})
