const MARKED = /(\*\*[^*]+\*\*|\[\[[^\]]+\]\])/

interface Piece {
  kind: 'plain' | 'bold' | 'chip'
  text: string
}

/** Parses "**bold**" and "[[chips]]". They can't be nested; an unclosed mark is plain text. */
export const splitRichText = (text: string): Piece[] =>
  text
    .split(MARKED)
    .filter(Boolean)
    .map((piece): Piece => {
      if (!MARKED.test(piece)) return { kind: 'plain', text: piece }
      return { kind: piece.startsWith('**') ? 'bold' : 'chip', text: piece.slice(2, -2) }
    })
