/** One line of the sidebar. Its icon stands in the middle of the collapsed sidebar as well. */
export const SIDEBAR_ROW =
  'flex min-h-11 w-full items-center gap-3 rounded-md px-3 text-left text-sm font-medium whitespace-nowrap text-ink-soft'
