const LONGEST = 128

export const isBuildId = (value: unknown): value is string =>
  typeof value === 'string' && value !== '' && value.length <= LONGEST

/** The release of this page; null under `npm run dev`. */
export function readBuildId(): string | null {
  const id = document.querySelector<HTMLMetaElement>('meta[name="palvano-build"]')?.content
  return isBuildId(id) ? id : null
}
