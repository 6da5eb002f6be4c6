/*
 * Matches the system bars to the page's theme, and on Android the window background too; failures
 * are only logged.
 */
import { SystemBarsStyle } from '@capacitor/core'

import { isAndroid } from '@/core/platform'
import type { BarsTheme } from '@/ui/systemBars'

import { PalvanoSystemUi, SystemBars } from './plugins'

/**
 * In Capacitor, `Dark` means light bar content for a dark background.
 */
const BARS: Record<BarsTheme, { style: SystemBarsStyle; color: string }> = {
  dark: { style: SystemBarsStyle.Dark, color: '#121210' },
  light: { style: SystemBarsStyle.Light, color: '#f5f4ed' },
}

export async function paintSystemBars(theme: BarsTheme): Promise<void> {
  const { style, color } = BARS[theme]
  try {
    await SystemBars.setStyle({ style })
    if (isAndroid()) await PalvanoSystemUi.setWindowBackground({ color })
  } catch (error) {
    console.warn('SystemBars setup failed:', error)
  }
}
