/** Such as "#1f6b58"; undefined for what is no colour, or one to look through. */
export function readColour(text: string): string | undefined {
  const context = document.createElement('canvas').getContext('2d')
  if (!context) return undefined
  context.fillStyle = '#00000000'
  context.fillStyle = text // stays as it was for what is no colour
  const colour = String(context.fillStyle)
  return colour.startsWith('#') ? colour : undefined
}

/** The trainer's colour for all that is accent-coloured. */
export function toAccentStyle(text: string | null): { '--accent': string } | undefined {
  const accent = text ? readColour(text) : undefined
  return accent ? { '--accent': accent } : undefined
}
