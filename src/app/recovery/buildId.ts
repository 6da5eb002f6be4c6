const LONGEST = 128

export const isBuildId = (value: unknown): value is string =>
  typeof value === 'string' && value !== '' && value.length <= LONGEST

/** The release that this page was opened with; the sources under `npm run dev` belong to none. */
export function readBuildId(): string | null {
  const id = document.querySelector<HTMLMetaElement>('meta[name="palvano-build"]')?.content
  return isBuildId(id) ? id : null
}
