import { renderMarkdown, sanitizeHtml } from '@/ui/markdown'

export type ConsentTextType = 'general' | 'health'

export interface ConsentNames {
  clientName: string
  trainerName: string
}

const SECTIONS: Record<ConsentTextType, { start: string; next: string }> = {
  general: { start: '## 3. СОГЛАСИЕ КЛИЕНТА НА ОБРАБОТКУ ПЕРСОНАЛЬНЫХ ДАННЫХ', next: '## 4.' },
  health: { start: '## 4. СОГЛАСИЕ КЛИЕНТА НА ОБРАБОТКУ ДАННЫХ О ЗДОРОВЬЕ', next: '## 5.' },
}
const FULL_TEXT = '### Полный текст согласия'

/** The lines after the one that begins with `start`, up to the one that begins with `next`. */
function cutOut(lines: string[], start: string, next?: string): string[] {
  const opening = lines.findIndex((line) => line.startsWith(start))
  if (opening === -1) return []
  const rest = lines.slice(opening + 1)
  const end = next ? rest.findIndex((line) => line.startsWith(next)) : -1
  return end === -1 ? rest : rest.slice(0, end)
}

/** The consent's wording is the block quote in its section of the document. */
export function extractConsentText(consentDocument: string, type: ConsentTextType): string {
  const { start, next } = SECTIONS[type]
  const section = cutOut(consentDocument.split('\n'), start, next)
  if (section.length === 0) {
    console.error(`[ConsentFullTextModal] no text of type "${type}" in the consent document`)
  }
  return cutOut(section, FULL_TEXT)
    .filter((line) => line.startsWith('>'))
    .map((line) => line.replace(/^> ?/, ''))
    .join('\n')
}

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}
const escapeHtml = (text: string): string =>
  text.replaceAll(/[&<>"']/g, (character) => ENTITIES[character] ?? character)

export function renderConsentText(
  consentDocument: string,
  type: ConsentTextType,
  { clientName, trainerName }: ConsentNames,
): string {
  const client = escapeHtml(clientName.trim() || 'ФИО клиента')
  const trainer = escapeHtml(trainerName.trim() || 'имя тренера')
  const html = renderMarkdown(extractConsentText(consentDocument, type))
    // Links open new tabs: leaving the page would lose the form behind the dialog.
    .replaceAll('<a ', '<a target="_blank" rel="noopener noreferrer" ')
    .replaceAll(/\[ФИО клиента — из полей формы(?: регистрации)?\]/g, () => client)
    .replaceAll('[имя тренера]', () => trainer)
  return sanitizeHtml(html, { ADD_ATTR: ['target'] })
}
