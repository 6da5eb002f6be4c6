import DOMPurify, { type Config } from 'dompurify'
import { marked, type MarkedOptions } from 'marked'

// Large dependency: import this module only from lazily loaded code.

export const renderMarkdown = (markdown: string, options?: MarkedOptions): string =>
  marked.parse(markdown, { ...options, async: false })

export const sanitizeHtml = (html: string, options?: Config): string =>
  DOMPurify.sanitize(html, { ...options, RETURN_TRUSTED_TYPE: false })
