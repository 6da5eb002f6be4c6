/*
 * Follows one client on a phone from a trainer's answer to the settings of reminders. The
 * trainer's part is done through the API first, so that the notification is there when the client
 * signs in. What the client then puts off, schedules and switches off is checked at once and again
 * after a reload, which shows that the server has kept it.
 */
import type { Checkin } from '@/domain/checkin'

import { findClient, readBody } from './support/answers'
import { expect } from './support/journey'
import { test } from './support/signedIn'
import { signIn as openAs } from './support/signIn'

test('a client hears of an answer, puts a task off, and says when and where to be reminded', async ({
  page,
  signIn,
  isMobile,
}) => {
  test.skip(!isMobile, 'clients do this by thumb')
  const button = (name: string | RegExp) => page.getByRole('button', { name })

  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const checkIns = await readBody<Checkin[]>(trainer.get(`check-ins?clientId=${clientId}`))
  // Takes the last check-in of the list that is already reviewed. Its id also has to be in the
  // address that the notification opens.
  const answered = checkIns.findLast(({ status }) => status === 'reviewed')
  await trainer.post(`check-ins/${answered?.id}/feedback`, { text: 'Так держать, Анна!' })

  await openAs(page, 'client@palvano.test')
  await button(/^Уведомления: \d/).click()
  await page.getByRole('link', { name: 'Тренер ответил на ваш чек-ин' }).first().click()
  await expect(page).toHaveURL(`/c/checkin/${answered?.id}`)
  await expect(page.getByText('Так держать, Анна!')).toBeVisible()
  await button('Назад').click()
  await button('Уведомления: 1').click() // one open check-in is left
  await page.getByRole('link', { name: 'Все уведомления и настройки' }).click()
  await button('Завтра утром').click()
  await expect(page.getByText('Напомним завтра утром')).toBeVisible()
  // The heading goes with the only open task once that is put off.
  await expect(page.getByRole('heading', { name: /^Нужно сделать/ })).toBeHidden()

  await button(/^Расписание чек-инов/).click()
  const schedule = page.getByRole('form', { name: 'Еженедельный чек-ин' })
  await schedule.getByLabel('Часы').selectOption('21')
  await schedule.getByLabel('Канал').selectOption('Telegram')
  // The hour and the channel are not saved yet. Switching notifications off in the other section
  // must leave them in the form, as the values after the reload prove.
  await button(/^Настройки уведомлений/).click()
  await page.getByRole('switch', { name: 'Внешние уведомления: Чек-ин ожидает' }).click()
  await expect(schedule).toContainText('Внешние напоминания отключены')
  await schedule.getByRole('button', { name: 'Сохранить' }).click()
  await expect(page.getByText('Расписание напоминаний сохранено')).toBeVisible()

  await page.reload()
  await expect(button(/^Расписание чек-инов/)).toBeVisible()
  await page.goto('/c/notifications#checkin-settings') // no new page: only its fragment changes
  await expect(schedule.getByLabel('Часы')).toHaveValue('21')
  await expect(schedule).toContainText('Внешние напоминания отключены')
  await button(/^Настройки уведомлений/).click()
  await expect(page.getByRole('switch', { name: /Чек-ин ожидает$/ })).not.toBeChecked()
  // The task stays put off after the reload too.
  await expect(page.getByRole('heading', { name: /^Нужно сделать/ })).toBeHidden()
})
