import { renderMarkdown, sanitizeHtml } from '@/ui/markdown'

import uploaderNotice from './documents/uploaderNotice.md?raw'
import { fillIn } from './fillIn'

/** Its headings stand one level below those of the page around it. */
export const renderNotice = (markdown: string): string =>
  sanitizeHtml(
    renderMarkdown(markdown, {
      walkTokens(token) {
        if (token.type === 'heading') token.depth = Math.min(token.depth + 1, 6)
      },
    }),
  )

export const renderUploaderNotice = (): string => renderNotice(fillIn(uploaderNotice))
