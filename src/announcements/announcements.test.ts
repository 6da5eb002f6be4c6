/*
 * Runs the announcement host in a browser with a real router and outbox and a fake service behind
 * them. The service hands out the first entry of waiting on a claim and notes each report it
 * receives. Tests steer it through waiting, isDown and onClaim, then compare the dialog with
 * reports. Reports travel through the outbox and arrive some time after the dialog has changed, so
 * they have to be awaited.
 */
import { QueryClient } from '@tanstack/vue-query'
import { deleteDB } from 'idb'
import { beforeEach, expect, test, vi } from 'vitest'
import { cleanup, render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'

import { markServerDegraded, markServerHealthy } from '@/core/connectivity'
import { getOpsForScope, requestOutboxSync, startOutboxSync } from '@/core/outbox'
import type { InAppAnnouncement } from '@/domain/announcement'
import type { AuthStore } from '@/identity/authStore'
import { signInAsTrainer } from '@/testing/fakeSession'
import { ConfirmDialog, useConfirmDialog } from '@/ui/confirm'
import { useDialogArbitration } from '@/ui/dialogArbitration'

import { announcementAttemptKey } from './attempts'
import InAppAnnouncementHost from './InAppAnnouncementHost.vue'

/**
 * The attempt's id is left out because the fake service copies it from the claim into its answer.
 */
type News = Omit<InAppAnnouncement, 'attemptId'>

/**
 * The sort order is part of the text, so a test can read from the page which picture is shown.
 */
const picture = (sortOrder: number) => ({
  url: `data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>#${sortOrder}`,
  altText: `Экран ${sortOrder}`,
  isDecorative: false,
  sortOrder,
})
const news: News = { id: 'news', title: 'Тёмная тема', body: 'Включите её сами.', images: [] }

let auth: AuthStore
/**
 * Taken once at sign-in, so that a test can still look up the outbox and the stored attempt after
 * the session has ended.
 */
let scope: string
let waiting: News[]
let isDown: boolean
/**
 * Runs while a claim is being answered, to change conditions between the question and its answer.
 */
let onClaim: () => void
/** The received reports, each with the number of its attempt. */
let reports: string[]
/**
 * Distinct ids in the order of their first request. Their position gives the short numbers used in
 * reports.
 */
let attempts: string[]
let router: Router

const dialog = page.getByRole('dialog', { name: 'Тёмная тема' })
const press = (name: string) => page.getByRole('button', { name }).click()

beforeEach(async () => {
  waiting = []
  isDown = false
  onClaim = () => undefined
  reports = []
  attempts = []
  const session = await signInAsTrainer((path, body) => {
    // The same kind of error that fetch throws without a network, so it counts as an outage and
    // not as an answer.
    if (isDown) throw new TypeError('Failed to fetch')
    const { attemptId, completionKind } = body as { attemptId: string; completionKind?: string }
    if (!attempts.includes(attemptId)) attempts.push(attemptId)
    // The part before the first slash is dropped. What follows is either "claim" or the
    // announcement's id and an event, such as "news" and "opened".
    const [, id, event] = path.split(/[/?]/)
    if (id === 'claim') {
      onClaim()
      return waiting[0] && Response.json({ ...waiting[0], attemptId })
    }
    reports.push(`${id} ${completionKind ?? event} ${attempts.indexOf(attemptId) + 1}`)
    // Only a completion takes an announcement out of the queue. One that was merely opened could
    // be claimed again.
    if (completionKind) waiting = waiting.filter((each) => each.id !== id)
    return undefined
  })
  auth = session.auth
  scope = auth.durableAuthorizationScopeId ?? ''
  // Has to happen before the sync starts, or reports left by an earlier test would be sent into
  // this one.
  await deleteDB('palvano-outbox')
  startOutboxSync(auth, new QueryClient())
  await requestOutboxSync()
  router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)*', component: { render: () => null } }],
  })
  await router.push('/')
  await page.viewport(1280, 800)
  // Vitest runs the returned function after each test. The outbox is emptied while the session
  // still exists, and the server is marked healthy again because that state outlives a test.
  return async () => {
    cleanup() // an open announcement reports its end on unmount, which must not reach the next test
    await requestOutboxSync()
    auth.$dispose()
    vi.unstubAllGlobals()
    markServerHealthy()
  }
})

/**
 * The queue is filled before rendering, since the host may claim as soon as it is mounted.
 * ConfirmDialog is there for the test in which a question interrupts.
 */
const open = (...announcements: News[]) => {
  waiting = announcements
  const components = { InAppAnnouncementHost, ConfirmDialog }
  return render(
    { components, template: '<InAppAnnouncementHost /><ConfirmDialog />' },
    { global: { plugins: [router] } },
  )
}

/**
 * The dialog vanishes before its report arrives, so this also waits until the last report is no
 * longer an opening.
 */
const closeAll = async () => {
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await vi.waitFor(() => expect(reports.at(-1)).not.toContain('opened'))
}

test('one announcement follows another, each reported once', async () => {
  await open(news, { ...news, id: 'later', title: 'Неделя на одном экране' })
  const { announcementOpen } = useDialogArbitration()
  await expect.element(dialog).toHaveAccessibleDescription('Включите её сами.')
  expect(announcementOpen.value).toBe(true)
  // The element is fetched once and clicked twice in the same tick, before the page can update.
  // The second click must neither report again nor close the next announcement.
  const button = page.getByRole('button', { name: 'Понятно' }).element()
  button.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  button.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await expect.element(page.getByRole('dialog', { name: 'Неделя' })).toBeVisible()
  await press('Закрыть')
  await closeAll()
  expect(announcementOpen.value).toBe(false)
  await vi.waitFor(() => {
    expect(reports).toEqual([
      'news opened 1',
      'news acknowledge 1',
      'later opened 2',
      'later closeButton 2',
    ])
    // Once the last announcement is reported, no attempt is kept for a later visit.
    expect(localStorage.getItem(announcementAttemptKey(scope))).toBeNull()
  })
})

test.each([
  [
    'a press beside it',
    // Repeated, since the dialog ignores clicks just after its opening (second half of a double click).
    () =>
      vi.waitFor(async () => {
        await userEvent.click(document.body, { position: { x: 5, y: 5 } })
        expect(dialog.query()).toBeNull()
      }),
    'backdrop',
  ],
  ['Escape', () => userEvent.keyboard('{Escape}'), 'escape'],
  ['its action', () => press('Попробовать'), 'cta'],
])('%s closes it', async (_, close, kind) => {
  const action = { label: 'Попробовать', url: '/settings?section=theme', isExternal: false }
  await open({ ...news, action })
  await expect.element(dialog).toBeVisible()
  await close()
  await closeAll()
  expect(reports).toEqual(['news opened 1', `news ${kind} 1`])
  // Only the action leads to another page. The other ways of closing leave the route alone.
  const path = kind === 'cta' ? '/settings?section=theme' : '/'
  await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe(path))
})

test('an external action is a safe link, and nothing else becomes one', async () => {
  const action = { label: 'Смотреть', url: 'https://example.com/video', isExternal: true }
  const screen = await open({ ...news, action })
  const link = page.getByRole('link', { name: 'Смотреть' })
  await expect.element(link).toHaveAttribute('href', 'https://example.com/video')
  await expect.element(link).toHaveAttribute('rel', 'noopener noreferrer')
  await press('Понятно')
  await closeAll()
  // Unmounted before the second round, so that two hosts don't compete for one announcement.
  await screen.unmount()

  // With a script address the action is a plain button, as press finds it by that role, and
  // pressing it just closes the dialog.
  await open({ ...news, action: { ...action, url: 'javascript:alert(1)' } })
  await press('Смотреть')
  await closeAll()
  expect(router.currentRoute.value.fullPath).toBe('/')
})

test('the gallery turns by keys, buttons, dots and swipes, and pictures can be enlarged', async () => {
  // Given out of order on purpose: the gallery must sort by sortOrder and start with picture 1.
  await open({ ...news, images: [picture(2), picture(3), picture(1)] })
  const gallery = page.getByRole('region', { name: 'Галерея объявления' })
  const expectPicture = (number: number) =>
    expect.element(gallery).toHaveTextContent(`Экран ${number} Фото ${number} из 3`)
  await expectPicture(1)
  // Going back from the first picture wraps around to the third, and going on from there returns
  // to the first.
  await userEvent.keyboard('{ArrowLeft}')
  await expectPicture(3)
  await press('Следующее изображение')
  await expectPicture(1)
  await press('Изображение 2')
  await expectPicture(2)
  await expect
    .element(page.getByRole('button', { name: 'Изображение 2' }))
    .toHaveAttribute('aria-current', 'true')
  const image = gallery.getByRole('img').element()
  // Start and end are sent to the image and bubble up to whichever element listens for touches.
  const swipe = (from: number, to: number) => {
    const touch = (clientX: number) => new Touch({ identifier: 1, target: image, clientX })
    const start = { touches: [touch(from)], bubbles: true }
    image.dispatchEvent(new TouchEvent('touchstart', start))
    image.dispatchEvent(new TouchEvent('touchend', { changedTouches: [touch(to)], bubbles: true }))
  }
  // 200 to 156 is 44 pixels and too short to turn the page. 200 to 155 is 45 and just enough, and
  // moving left shows the next picture.
  swipe(200, 156)
  await expectPicture(2)
  swipe(200, 155)
  await expectPicture(3)

  await press('Открыть изображение на весь экран')
  const lightbox = page.getByRole('dialog', { name: 'Просмотр изображения' })
  await expect.element(lightbox).toBeVisible()
  // While the picture is enlarged the keys belong to it. The gallery below stays at picture 3, and
  // the first Escape closes only the enlarged view, so just one closing is reported at the end.
  await userEvent.keyboard('{ArrowLeft}{Escape}')
  await expect.element(lightbox).not.toBeInTheDocument()
  await expectPicture(3)
  await userEvent.keyboard('{Escape}')
  await closeAll()
  expect(reports).toEqual(['news opened 1', 'news escape 1'])
})

test('it stays out of the way of questions, consents and the tour', async () => {
  const { confirm, handleCancel } = useConfirmDialog()
  const { setLegalConsentOpen, setTourOpen } = useDialogArbitration()
  // Two obstacles at once show that removing one isn't enough.
  setLegalConsentOpen(true)
  setTourOpen(true)
  await open(news)
  // There is no event to wait for when nothing should happen, so this leaves time for a wrong
  // claim to show up.
  await new Promise((resolve) => setTimeout(resolve, 50))
  setLegalConsentOpen(false)
  await new Promise((resolve) => setTimeout(resolve, 50))
  // Not even a claim was sent, so no attempt is used up while something else is open.
  expect(attempts).toEqual([])
  setTourOpen(false)
  await expect.element(dialog).toBeVisible()

  // Not awaited, because the promise waits for an answer to the question.
  void confirm({ title: 'Завершить тренировку?' })
  await vi.waitFor(() => expect(reports).toEqual(['news opened 1', 'news interrupted 1']))
  expect(dialog.query()).toBeNull()
  // The interruption counted as a completion and emptied the queue, so the announcement is put
  // back. It returns under a new attempt once the question is closed.
  waiting = [news]
  handleCancel()
  await vi.waitFor(() => expect(reports.at(-1)).toBe('news opened 2'))
  await expect.element(dialog).toBeVisible()

  // Any element with the role of a dialog interrupts, even one that never registered with the
  // arbitration.
  const other = document.createElement('div')
  other.role = 'dialog'
  document.body.append(other)
  await vi.waitFor(() => expect(reports.at(-1)).toBe('news interrupted 2'))
  other.remove()
})

test('news that came at a bad moment opens as soon as nothing is against it', async () => {
  await import('./AnnouncementDialog.vue') // loaded now, as the chunk would otherwise change the page later
  const { setLegalConsentOpen } = useDialogArbitration()
  // Consent is asked for while the claim is on its way, so the announcement arrives when it may
  // not be shown.
  onClaim = () => setLegalConsentOpen(true)
  await open(news)
  await vi.waitFor(() => expect(attempts).toHaveLength(1))
  await new Promise((resolve) => setTimeout(resolve, 50))
  // The outage begins before the consent closes, so at no moment is the way free until the server
  // is back.
  isDown = true
  markServerDegraded()
  setLegalConsentOpen(false)
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(dialog.query()).toBeNull()

  isDown = false
  markServerHealthy()
  await expect.element(dialog).toBeVisible()
  // Still the first attempt: the delay costs neither a second opening nor a report of failure.
  await vi.waitFor(() => expect(reports).toEqual(['news opened 1']))
})

test('an outage loses no report, and nothing is shown twice because of it', async () => {
  await open(news)
  await expect.element(dialog).toBeVisible()
  await vi.waitFor(() => expect(reports).toEqual(['news opened 1']))
  isDown = true
  markServerDegraded()
  await press('Понятно')
  await expect.element(dialog).not.toBeInTheDocument()
  // The closing is kept as a single operation in the outbox, and the service has heard only of the
  // opening.
  await vi.waitFor(async () => expect(await getOpsForScope(scope)).toHaveLength(1))
  expect(reports).toHaveLength(1)

  isDown = false
  markServerHealthy()
  await vi.waitFor(() => expect(reports).toEqual(['news opened 1', 'news acknowledge 1']))
  await vi.waitFor(async () => expect(await getOpsForScope(scope)).toEqual([]))
  // During the outage the announcement was still in the service's queue. It must not come back
  // after the report has been delivered.
  expect(page.getByRole('dialog').query()).toBeNull()
})

test('it ends with the session, in the name of whom it was shown to', async () => {
  await open(news)
  await expect.element(dialog).toBeVisible()
  await vi.waitFor(() => expect(reports).toHaveLength(1))
  // Ends the session from outside while the dialog is open, as when the signed-in account no
  // longer fits.
  auth.handleAuthorizationScopeMismatch()
  await expect.element(dialog).not.toBeInTheDocument()
  // The report stays in the outbox under the former scope and names the trainer who saw the
  // announcement. It is marked silent.
  await vi.waitFor(async () =>
    expect(await getOpsForScope(scope)).toMatchObject([
      { identityId: 'marina', body: { completionKind: 'interrupted' }, visibility: 'silent' },
    ]),
  )
  await vi.waitFor(() => expect(localStorage.getItem(announcementAttemptKey(scope))).toBeNull())
})
