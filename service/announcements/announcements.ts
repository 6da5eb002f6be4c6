/*
 * Holds the announcements as constants, and the table of what became of them for each account. An
 * account sees those whose `audience` has its id. The claim route offers the first one that the
 * account hasn't settled, so the order of the array is the order of showing.
 */
import type { AnnouncementCompletionKind, InAppAnnouncement } from '@/domain/announcement'

import { idFor } from '../ids'
import { table, type Row } from '../store'

/**
 * The omitted fields depend on the request: the attempt id comes from the caller, and the images
 * get their URLs while answering.
 */
interface Announcement extends Omit<InAppAnnouncement, 'attemptId' | 'images'> {
  /** The accounts that see the announcement. */
  audience: string[]
  /**
   * The position in this list becomes the image's `sortOrder`.
   */
  images: { key: string; altText: string }[]
}

/** One person's state of an announcement. */
export interface AnnouncementReceipt extends Row {
  /**
   * Comes from the first report and is replaced by the attempt that completes the announcement; a
   * further 'opened' leaves it as it is.
   */
  attemptId: string
  openedOnUtc: string | null
  /**
   * Null until a completion is reported. 'interrupted' isn't final and can still be replaced.
   */
  completionKind: AnnouncementCompletionKind | null
}

export const announcementReceipts = table<AnnouncementReceipt>('announcementReceipts')

const trainers = [idFor('account', 'trainer2')]
const clients = [idFor('account', 'client2')]

const offline = {
  key: 'announcements/offline.svg',
  altText: 'Нет сети: подходы записываются на телефоне',
}
const synced = {
  key: 'announcements/synced.svg',
  altText: 'Сеть появилась: всё отправлено само',
}
const week = { key: 'announcements/week.svg', altText: '' }

/**
 * Receipts refer to an announcement by its id. If that changes, they no longer match, and people
 * who finished the announcement see it again.
 */
export const announcements: Announcement[] = [
  {
    id: idFor('announcement', 'offline for trainers'),
    audience: trainers,
    title: 'Тренировки записываются без интернета',
    body: 'Подвальный зал больше не помеха. Отмечайте подходы клиентов как обычно: всё сохранится на устройстве и отправится, когда появится сеть.',
    images: [offline, synced],
    action: { label: 'Открыть клиентов', url: '/clients', isExternal: false },
  },
  {
    id: idFor('announcement', 'offline for clients'),
    audience: clients,
    title: 'Записывайте подходы даже без связи',
    body: 'Результаты сохраняются на телефоне и дойдут до тренера, как только появится сеть. Закрывать приложение можно в любой момент.',
    images: [offline, synced],
  },
  {
    id: idFor('announcement', 'week'),
    audience: [...trainers, ...clients],
    title: 'Неделя на одном экране',
    body: 'На главной видно, какие тренировки недели выполнены, а какие ещё впереди.',
    images: [week],
  },
]
