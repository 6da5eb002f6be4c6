import { readonly, ref } from 'vue'

// Tracks blocking overlays, so that only one is open at a time.
const legalConsentOpen = ref(false)
const userDialogOpen = ref(false)
const announcementOpen = ref(false)
const tourOpen = ref(false)

export function useDialogArbitration() {
  return {
    legalConsentOpen: readonly(legalConsentOpen),
    userDialogOpen: readonly(userDialogOpen),
    announcementOpen: readonly(announcementOpen),
    tourOpen: readonly(tourOpen),
    setLegalConsentOpen: (open: boolean) => (legalConsentOpen.value = open),
    setUserDialogOpen: (open: boolean) => (userDialogOpen.value = open),
    setAnnouncementOpen: (open: boolean) => (announcementOpen.value = open),
    setTourOpen: (open: boolean) => (tourOpen.value = open),
  }
}

/** The selector of open dialogs, without those that are closing. */
export const OPEN_DIALOG = ':is([role="dialog"], [role="alertdialog"]):not([data-state="closed"])'

/** Whether a dialog other than an announcement is open; announcements wait until it is closed. */
export function hasForeignOpenDialog(): boolean {
  const dialogs = document.querySelectorAll('[role="dialog"], [role="alertdialog"]')
  return [...dialogs].some((dialog) => !dialog.closest('[data-in-app-announcement]'))
}
