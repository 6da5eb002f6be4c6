const COLOURS = [
  '#c96442',
  '#059669',
  '#d97706',
  '#dc2626',
  '#6366f1',
  '#8b5cf6',
  '#ec4899',
  '#f43f5e',
  '#d97757',
  '#22c55e',
  '#eab308',
  '#f97316',
] as const

/** Derives the colour from the name, so that a person has the same one on all screens. */
export function getAvatarColor(fullName: string): string {
  let hash = 0
  for (let index = 0; index < fullName.length; index++) {
    // `<<` truncates only the shifted term to 32 bits; don't truncate the sum.
    hash = fullName.charCodeAt(index) + (hash << 5) - hash
  }
  return COLOURS[Math.abs(hash) % COLOURS.length] ?? COLOURS[0]
}

const firstLetter = (text?: string | null): string =>
  Array.from(text?.trim() ?? '')[0]?.toUpperCase() ?? ''

/** Takes a first and a last name, or one full name. */
export function formatInitials(
  name?: string | null,
  lastName: string | null | undefined = name?.trim().split(/\s+/)[1],
): string {
  return firstLetter(name) + firstLetter(lastName)
}
