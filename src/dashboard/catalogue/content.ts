/** How urgent a signal is, and so how much of its weight counts. */
export type SignalMode = 'urgent' | 'attention' | 'note'

/** Texts of paragraphs, bullets and steps may hold "**bold**" and "[[chips]]". */
export type CatalogContentBlock =
  | { kind: 'paragraph' | 'example' | 'inlineNote'; text: string }
  | { kind: 'bullets' | 'steps'; items: string[] }

export interface SignalText {
  number: number
  kicker: string
  title: string
  mode: SignalMode
  badges: string[]
  meaning: CatalogContentBlock[]
  triggers: CatalogContentBlock[]
  todo: CatalogContentBlock[]
}

export const paragraph = (text: string): CatalogContentBlock => ({ kind: 'paragraph', text })
export const example = (text: string): CatalogContentBlock => ({ kind: 'example', text })
export const inlineNote = (text: string): CatalogContentBlock => ({ kind: 'inlineNote', text })
export const bullets = (...items: string[]): CatalogContentBlock => ({ kind: 'bullets', items })
export const steps = (...items: string[]): CatalogContentBlock => ({ kind: 'steps', items })
