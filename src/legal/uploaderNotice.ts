import { renderMarkdown, sanitizeHtml } from '@/ui/markdown'

import uploaderNotice from './documents/uploaderNotice.md?raw'
import { fillIn } from './fillIn'

/** Lowers headings by one level, since the page has an `h1` of its own. */
export const renderNotice = (markdown: string): string =>
  sanitizeHtml(
    renderMarkdown(markdown, {
      walkTokens(token) {
        if (token.type === 'heading') token.depth = Math.min(token.depth + 1, 6)
      },
    }),
  )

export const renderUploaderNotice = (): string => renderNotice(fillIn(uploaderNotice))
