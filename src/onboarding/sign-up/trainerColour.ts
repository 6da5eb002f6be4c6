/** The trainer's colour for all that is accent-coloured, unless it is none, or one to look through. */
export function toAccentStyle(colour: string | null): { '--accent': string } | undefined {
  const context = document.createElement('canvas').getContext('2d')
  if (!context || !colour) return undefined
  context.fillStyle = '#00000000'
  context.fillStyle = colour // stays as it was for what is no colour
  const accent = String(context.fillStyle)
  return accent.startsWith('#') ? { '--accent': accent } : undefined
}
