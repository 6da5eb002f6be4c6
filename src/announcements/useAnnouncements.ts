/*
 * Takes an announcement from claim to end: claim it, wait until no other dialog is in the way,
 * open it, report that, and complete it. `held` keeps the claimed announcement together with the
 * owner it was claimed for, and no new claim is made while it is set. Polls and watchers ask
 * through the poller, so claims don't overlap. The owner is compared again after the waits in
 * claiming and opening, since another person may have signed in meanwhile.
 */
import { computed, nextTick, onMounted, onUnmounted, ref, shallowRef, watch } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { requestOutboxSync } from '@/core/outbox'
import type { AnnouncementCompletionKind, InAppAnnouncement } from '@/domain/announcement'
import { useAuthStore } from '@/identity/authStore'
import { hasForeignOpenDialog, useDialogArbitration } from '@/ui/dialogArbitration'

import { endAnnouncementAttempt, takeAnnouncementAttempt } from './attempts'
import { createAnnouncementPoller } from './poller'
import {
  claimAnnouncement,
  hasWaitingReports,
  reportAnnouncementComplete,
  reportAnnouncementOpened,
  type AnnouncementOwner,
} from './reports'

interface HeldAnnouncement {
  announcement: InAppAnnouncement
  owner: AnnouncementOwner
}

/**
 * Claims one announcement at a time, opens it when no other dialog is open, and reports opening and end.
 */
export function useAnnouncements() {
  const auth = useAuthStore()
  const { status, onReconnect } = useConnectivity()
  const { legalConsentOpen, userDialogOpen, tourOpen, setAnnouncementOpen } = useDialogArbitration()

  const held = shallowRef<HeldAnnouncement | null>(null)
  /** The last announcement; also rendered during the dialog's closing animation. */
  const announcement = shallowRef<InAppAnnouncement>()
  const isOpen = ref(false)
  /** A claim was postponed because another dialog was open. */
  const isPutOff = ref(false)
  // True from the report of the end until the sync after it; claims and openings are refused in
  // that time.
  let isCompleting = false

  const owner = computed((): AnnouncementOwner | null => {
    const { user, durableAuthorizationScopeId: authorizationScopeId } = auth
    if (!user || !authorizationScopeId) return null
    return { identityId: user.identityId, authorizationScopeId }
  })
  // Compares scope ids, not objects, because `owner` returns a new object whenever it is computed
  // again.
  const isCurrent = ({ authorizationScopeId }: AnnouncementOwner): boolean =>
    owner.value?.authorizationScopeId === authorizationScopeId

  const canClaim = computed(
    () =>
      auth.isInitialized &&
      auth.isAuthenticated &&
      auth.authMode === 'online' &&
      !auth.isSessionExpired &&
      auth.isAuthorizationScopeVerifiedOnline &&
      owner.value !== null &&
      status.value === 'online',
  )
  const isBlocked = computed(() => legalConsentOpen.value || userDialogOpen.value || tourOpen.value)
  const isInTheWay = (): boolean => isBlocked.value || hasForeignOpenDialog()

  function setOpen(open: boolean): void {
    isOpen.value = open
    setAnnouncementOpen(open)
  }

  async function claim(): Promise<void> {
    // What is already held is opened, not claimed a second time.
    if (held.value) return openWhenFree()
    const claimant = owner.value
    if (!claimant || !canClaim.value || isCompleting) return
    // Nothing is claimed that can't be shown now. The flag turns on the DOM observer below, which
    // asks again once the way is free.
    isPutOff.value = isInTheWay()
    if (isPutOff.value) return
    // The server repeats an announcement until it has received the report of its end.
    if (await hasWaitingReports(claimant)) {
      // One sync may deliver the waiting reports. If some remain, this claim is dropped and a
      // later poll tries again.
      await requestOutboxSync()
      if (await hasWaitingReports(claimant)) return
    }
    if (!isCurrent(claimant)) return
    const scope = claimant.authorizationScopeId
    // The attempt id is stored, so if the answer to a claim gets lost, the next try repeats it
    // under the same id.
    const claimed = await claimAnnouncement(takeAnnouncementAttempt(scope))
    if (!isCurrent(claimant)) return
    if (!claimed) {
      // Without an announcement the attempt is over, and the next claim gets a new id.
      endAnnouncementAttempt(scope)
      return
    }
    announcement.value = claimed
    held.value = { announcement: claimed, owner: claimant }
    await openWhenFree()
  }

  async function openWhenFree(): Promise<void> {
    const current = held.value
    if (!current || isOpen.value || isCompleting) return
    if (!isCurrent(current.owner) || !canClaim.value || isInTheWay()) return
    setOpen(true)
    // Lets Vue render the open dialog first. If the announcement was ended or the owner changed in
    // that time, no opening is reported.
    await nextTick()
    if (held.value !== current || !isCurrent(current.owner)) return
    await reportAnnouncementOpened(current.owner, current.announcement)
    void requestOutboxSync()
  }

  /** `afterwards` runs after the end of the announcement was reported to the outbox, also if that failed. */
  async function complete(
    kind: AnnouncementCompletionKind,
    afterwards = (): void => undefined,
  ): Promise<void> {
    const current = held.value
    // The dialog closes before the report is queued, so the person doesn't wait for storage or
    // network.
    setOpen(false)
    if (!current || isCompleting) return
    isCompleting = true
    try {
      await reportAnnouncementComplete(current.owner, current.announcement, kind)
    } catch {
      // The outbox has logged the error. At worst the announcement is shown again.
    }
    afterwards()
    await requestOutboxSync()
    // The id and `held` are cleared only after the report was handed over and a sync tried, so no
    // new claim overlaps the end of this one.
    endAnnouncementAttempt(current.owner.authorizationScopeId)
    held.value = null
    isCompleting = false
  }

  const poller = createAnnouncementPoller({
    canRequest: () => canClaim.value,
    performClaim: () => claim().catch(() => undefined), // the next poll tries again
    onReconnect,
  })

  async function close(kind: AnnouncementCompletionKind, afterwards?: () => void) {
    // A second close does nothing, as the first has already set `isOpen` to false. The request at
    // the end looks for a following announcement without waiting for the next poll.
    if (!isOpen.value) return
    await complete(kind, afterwards)
    await poller.request()
  }

  watch(
    [owner, canClaim, () => auth.isSessionExpired],
    async ([, canClaim, isExpired], [previous]) => {
      // `previous` is undefined on the immediate first run and null when there was no owner;
      // neither counts as a replacement.
      const isReplaced = previous && !isCurrent(previous)
      if (isReplaced || isExpired) await complete('interrupted')
      // `complete` forgets the attempt only when an announcement was held. This also covers an id
      // taken for a claim that brought none yet.
      if (isReplaced) endAnnouncementAttempt(previous.authorizationScopeId)
      if (canClaim) await poller.request()
    },
    { immediate: true },
  )

  function adapt(): void {
    if (!isInTheWay()) void poller.request()
    else if (isOpen.value) void close('interrupted')
  }
  watch(isBlocked, adapt)

  // Other dialogs emit no event when they open or close, so watch the DOM.
  const observer = new MutationObserver(adapt)
  // The whole body is observed only while an announcement is held or postponed, because otherwise
  // a dialog that opens or closes changes nothing here.
  watch([held, isPutOff], ([held, isPutOff]) => {
    if (held || isPutOff) observer.observe(document.body, { childList: true, subtree: true })
    else observer.disconnect()
  })

  onMounted(poller.start)
  onUnmounted(() => {
    poller.stop()
    observer.disconnect()
    // The arbitration flag is shared, so it would stay set if the component went away with its
    // dialog open.
    setAnnouncementOpen(false)
  })

  return { announcement, isOpen, close }
}
