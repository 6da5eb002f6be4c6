/** The panel of every menu, list and popover that opens over the page. */
export const MENU_PANEL = [
  'z-(--z-overlay) rounded-md border border-border bg-card text-ink shadow-lg',
  'duration-150 motion-safe:transition-opacity starting:opacity-0',
]

/** A mask below the open panel that keeps clicks from the page. */
export const MENU_MASK = 'pointer-events-auto fixed inset-0 z-(--z-overlay)'

/** One row of a menu, a selection list or the command palette. */
export const MENU_ROW = [
  'relative flex min-h-11 cursor-default items-center gap-2 rounded-sm px-2 py-1 text-sm lg:min-h-9',
  'outline-none select-none data-[state=checked]:bg-accent-dim data-[state=checked]:font-semibold',
  'data-highlighted:bg-fill',
  'data-disabled:pointer-events-none data-disabled:opacity-50',
  "[&_svg]:pointer-events-none [&_svg]:shrink-0 [&_svg:not([class*='size-'])]:size-4",
]
