/**
 * Tells from the browser's globals whether the app runs in a native shell, on iOS or Android, or
 * installed. Nothing is cached, so each call reads them anew. Without a `window`, `isNative` and
 * `isStandalone` give false, and `isWeb` therefore true.
 */
interface NativeBridge {
  isNativePlatform?: () => boolean
}

interface ShellWindow {
  Capacitor?: NativeBridge
}

const agent = (): string => globalThis.navigator?.userAgent ?? ''

export function isNative(): boolean {
  if (typeof window === 'undefined') return false
  const { Capacitor: bridge } = window as ShellWindow
  return bridge?.isNativePlatform?.() === true
}

export function isWeb(): boolean {
  return !isNative()
}

export function isIOS(): boolean {
  if (/iphone|ipad|ipod/i.test(agent())) return true
  // iPads report themselves as Macs, which have no touch points.
  const device = globalThis.navigator
  return device?.platform === 'MacIntel' && device.maxTouchPoints > 1
}

export function isAndroid(): boolean {
  return /android/i.test(agent())
}

export function isStandalone(): boolean {
  if (typeof window === 'undefined') return false
  // `standalone` is Safari's own property; elsewhere the media query decides.
  const installed = 'standalone' in navigator && navigator.standalone === true
  return installed || window.matchMedia('(display-mode: standalone)').matches
}
