export type BarsTheme = 'light' | 'dark'
type BarsPainter = (theme: BarsTheme) => void

let latest: BarsTheme | undefined
let paint: BarsPainter | undefined

/** Colours the device's own bars around a native shell. A browser has none, so nothing happens. */
export function applySystemBarsTheme(theme: BarsTheme): void {
  latest = theme
  paint?.(theme)
}

/** A native shell hands in its painter at start-up, when the theme already stands. */
export function installSystemBars(painter: BarsPainter): void {
  paint = painter
  if (latest) painter(latest)
}
