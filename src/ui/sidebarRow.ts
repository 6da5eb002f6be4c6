/**
 * A row of the sidebar. The padding also centres its icon when the sidebar is collapsed. Where a mouse is used, rows
 * are lower in windows that would otherwise not show the whole menu.
 */
export const SIDEBAR_ROW =
  'flex min-h-11 w-full items-center gap-3 rounded-md px-3 text-left text-sm font-medium whitespace-nowrap text-ink-soft lg:pointer-fine:[@media(height<64rem)]:min-h-9'
