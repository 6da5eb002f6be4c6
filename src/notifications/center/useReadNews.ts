/*
 * Sends a read mark once the news list is in view and the tab is visible, and sends another when
 * newer news raises the mark.
 */
import { useDocumentVisibility, useElementVisibility } from '@vueuse/core'
import { computed, watch, type Ref } from 'vue'

import type { ClientNotification } from '@/domain/notification'

import { useMarkMyNotificationsRead, useMyNotificationCenter } from '../clientQueries'
import { findReadMark } from '../readMark'

/** Marks news as read while their list is visible, including newly arriving ones. */
export function useReadNews(
  list: Readonly<Ref<HTMLElement | null>>,
  listShown: () => readonly ClientNotification[],
): void {
  const { data: center } = useMyNotificationCenter()
  const { mutate: markAsRead } = useMarkMyNotificationsRead()
  const visibility = useDocumentVisibility()
  const isInView = useElementVisibility(list)

  const readMark = computed(() => {
    const isSeen = isInView.value && visibility.value === 'visible'
    return isSeen && center.value?.unreadCount ? findReadMark(listShown()) : null
  })
  let marked = ''
  watch(readMark, (until) => {
    // Scrolling away and back yields the same mark again, and this comparison keeps it from being
    // sent twice. Marks are compared as text, so they must sort in order of time.
    if (until === null || until <= marked) return
    marked = until
    markAsRead(until)
  })
}
