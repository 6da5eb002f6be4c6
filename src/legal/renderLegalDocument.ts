/*
 * Turns the Markdown of a legal document into HTML with linkable headings and scrollable tables.
 * The rendered and sanitized HTML is parsed into a template, whose content is changed in place and
 * then serialized and sanitized again. Ids and region attributes therefore reach the page only if
 * `sanitizeHtml` lets them through.
 */
import { renderMarkdown, sanitizeHtml } from '@/ui/markdown'

/** Keeps letters of all scripts, so that Russian headings have readable fragments. */
const toHeadingId = (text: string): string =>
  text
    .trim()
    .toLowerCase()
    .replaceAll(/[^\p{L}\p{N}\s-]/gu, '')
    .replaceAll(/\s+/g, '-') || 'section'

function nameHeadings(content: DocumentFragment): void {
  const taken = new Set<string>()
  for (const heading of content.querySelectorAll('h1, h2, h3, h4, h5, h6')) {
    const name = toHeadingId(heading.textContent)
    let id = name
    // Counting starts again for each heading and skips taken ids: a third "Сроки" tries `сроки`,
    // then `сроки-1`, and gets `сроки-2`.
    for (let count = 1; taken.has(id); count += 1) id = `${name}-${count}`
    taken.add(id)
    heading.id = id
  }
}

function wrapTables(content: DocumentFragment): void {
  for (const [index, table] of content.querySelectorAll('table').entries()) {
    const region = document.createElement('div')
    region.className = 'legal-table-scroll'
    region.setAttribute('role', 'region')
    region.setAttribute(
      'aria-label',
      index === 0 ? 'Таблица документа' : `Таблица документа ${index + 1}`,
    )
    region.tabIndex = 0
    // The region must take the table's place before the table moves into it; in the reverse order
    // the region would have to be inserted into itself, which the DOM refuses.
    table.replaceWith(region)
    region.append(table)
  }
}

export function renderLegalDocument(markdown: string): string {
  const template = document.createElement('template')
  template.innerHTML = sanitizeHtml(renderMarkdown(markdown))
  nameHeadings(template.content)
  wrapTables(template.content)
  return sanitizeHtml(template.innerHTML)
}
