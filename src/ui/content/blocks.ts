/** A block of an explaining text. All but examples and notes may contain "**bold**" and "[[chips]]". */
export type Block =
  | { kind: 'paragraph' | 'example' | 'inlineNote' | 'note'; text: string }
  | { kind: 'bullets' | 'steps'; items: string[] }

export const paragraph = (text: string): Block => ({ kind: 'paragraph', text })
export const example = (text: string): Block => ({ kind: 'example', text })
export const inlineNote = (text: string): Block => ({ kind: 'inlineNote', text })
export const note = (text: string): Block => ({ kind: 'note', text })
export const bullets = (...items: string[]): Block => ({ kind: 'bullets', items })
export const steps = (...items: string[]): Block => ({ kind: 'steps', items })
