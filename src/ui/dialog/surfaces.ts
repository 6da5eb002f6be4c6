export const OVERLAY =
  'fixed inset-0 z-(--z-overlay) bg-overlay data-[state=closed]:animate-fade-out data-[state=open]:animate-fade-in'

/** Shared by all dialog panels, whatever their position. */
export const PANEL = 'frame grid w-[calc(100%-2rem)] gap-4 bg-card p-6'

/** A centred panel; tall content scrolls inside it. WebKit would stretch its rows to the window's height. */
export const CENTRED_PANEL = `${PANEL} fixed inset-0 z-(--z-overlay) m-auto h-fit content-start max-h-[calc(100dvh-2rem)] overflow-y-auto overscroll-contain sm:max-w-lg`

export const SHEET =
  'fixed z-(--z-overlay) flex flex-col gap-4 overflow-y-auto border-line bg-canvas shadow-lg motion-safe:data-[state=closed]:animate-slide-out motion-safe:data-[state=open]:animate-slide-in'

export const SIDES = {
  right: 'inset-y-0 right-0 w-3/4 border-l-3 [--slide-from:100%_0] sm:max-w-sm',
  left: 'inset-y-0 left-0 w-3/4 border-r-3 [--slide-from:-100%_0] sm:max-w-sm',
  top: 'inset-x-0 top-0 max-h-dvh border-b-3 [--slide-from:0_-100%]',
  bottom:
    'inset-x-0 bottom-0 max-h-dvh overscroll-contain rounded-t-xl border-t-3 [--slide-from:0_100%]',
  /** Covers the whole screen. */
  full: 'inset-0 gap-0 overflow-hidden [--slide-from:0_100%]',
}

export const HEADER = 'flex flex-col gap-1.5'
export const TITLE = 'text-lg leading-snug font-semibold'
/** All buttons get the same height, whatever their size prop. */
export const FOOTER = 'flex flex-col-reverse gap-3 *:h-11 sm:flex-row sm:justify-end'
