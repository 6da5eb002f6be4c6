export const OVERLAY =
  'fixed inset-0 z-(--z-overlay) bg-overlay data-[state=closed]:animate-fade-out data-[state=open]:animate-fade-in'

/** What every dialog panel has, wherever it stands. */
export const PANEL = 'frame grid w-[calc(100%-2rem)] gap-4 bg-card p-6'

/** The panel in the middle of the screen; what does not fit scrolls inside it. */
export const CENTRED_PANEL = `${PANEL} fixed inset-0 z-(--z-overlay) m-auto h-fit max-h-[calc(100dvh-2rem)] overflow-y-auto overscroll-contain sm:max-w-lg`

export const HEADER = 'flex flex-col gap-1.5'
/** One typeface for all of them. */
export const TITLE = 'text-lg leading-snug font-semibold'
/** Of one height, whatever buttons stand there. */
export const FOOTER = 'flex flex-col-reverse gap-3 *:h-11 sm:flex-row sm:justify-end'
