import { readonly, ref } from 'vue'

// Which blocking overlays are open, so that no two of them ask for the user at the same time.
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

/** Whether a dialog is open that an announcement has to wait for. */
export function hasForeignOpenDialog(): boolean {
  const dialogs = document.querySelectorAll('[role="dialog"], [role="alertdialog"]')
  return [...dialogs].some((dialog) => !dialog.closest('[data-in-app-announcement]'))
}
