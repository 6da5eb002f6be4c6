/** What was typed into a field, with a comma or a point; null for anything but a number. */
export function parseNumber(typed: string | number | null): number | null {
  const text = String(typed ?? '')
    .trim()
    .replace(',', '.')
  const value = Number(text)
  return text !== '' && Number.isFinite(value) ? value : null
}
