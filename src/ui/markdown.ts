import DOMPurify, { type Config } from 'dompurify'
import { marked, type MarkedOptions } from 'marked'

// Heavy: only for what is itself loaded on first use.

export const renderMarkdown = (markdown: string, options?: MarkedOptions): string =>
  marked.parse(markdown, { ...options, async: false })

export const sanitizeHtml = (html: string, options?: Config): string =>
  DOMPurify.sanitize(html, { ...options, RETURN_TRUSTED_TYPE: false })
