import DOMPurify, { type Config } from 'dompurify'
import { marked } from 'marked'

// Heavy: only for what is itself loaded on first use.

export const renderMarkdown = (markdown: string): string => marked.parse(markdown, { async: false })

export const sanitizeHtml = (html: string, options?: Config): string =>
  DOMPurify.sanitize(html, { ...options, RETURN_TRUSTED_TYPE: false })
