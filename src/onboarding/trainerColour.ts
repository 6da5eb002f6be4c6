/** Returns the colour as "#1f6b58"; undefined for invalid or transparent ones. */
export function readColour(text: string): string | undefined {
  const context = document.createElement('canvas').getContext('2d')
  if (!context) return undefined
  context.fillStyle = '#00000000'
  context.fillStyle = text // invalid colours leave the old value
  const colour = String(context.fillStyle)
  return colour.startsWith('#') ? colour : undefined
}

function luminanceOf(colour: string): number {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((start) => {
    const part = Number.parseInt(colour.slice(start, start + 2), 16) / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

/** CSS variables that set the accent colour to the trainer's, with black or white text on it. */
export function toAccentStyle(text: string | null): Record<`--${string}`, string> | undefined {
  const accent = text ? readColour(text) : undefined
  if (!accent) return undefined
  const colours = ['black', 'white'] as const
  // The luminance at which black and white text have the same contrast.
  const [on, off] = luminanceOf(accent) > 0.179 ? colours : colours.toReversed()
  return { '--accent': accent, '--on-accent': on, '--off-accent': off }
}
