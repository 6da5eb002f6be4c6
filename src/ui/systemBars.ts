export type BarsTheme = 'light' | 'dark'
type BarsPainter = (theme: BarsTheme) => void

let latest: BarsTheme | undefined
let paint: BarsPainter | undefined

/** Colours the status and navigation bar of native shells. Does nothing in a browser. */
export function applySystemBarsTheme(theme: BarsTheme): void {
  latest = theme
  paint?.(theme)
}

/** Registers the painter of a native shell, and applies a theme that was set before. */
export function installSystemBars(painter: BarsPainter): void {
  paint = painter
  if (latest) painter(latest)
}
