/*
 * Tracks how much of the page the on-screen keyboard covers and whether it is open, in refs shared
 * by all callers. In a browser, viewport and focus events lead to a measured inset; in a native
 * shell, events of the keyboard plugin set a flag instead. One watcher joins both sources and
 * delays the closing. Other functions hide the keyboard or scroll the focused field into view.
 */
import { effectScope, readonly, ref, watch } from 'vue'

import { getNativeKeyboard } from '@/core/nativeKeyboard'
import { isNative } from '@/core/platform'

const TEXT_INPUT_TYPES = new Set(['text', 'number', 'search', 'tel', 'email', 'url', 'password'])
const CLOSING_DELAY = 250

const keyboardInset = ref(0)
const nativeKeyboardOpen = ref(false)
const keyboardOpen = ref(false)

/**
 * These flags make the listeners and the watcher be installed once, however many components ask
 * for them.
 */
let measuring = false
let watching = false
let pendingScroll = 0
let closingTimer: ReturnType<typeof setTimeout> | undefined

export function isEditableTextField(element: Element | null): boolean {
  if (element instanceof HTMLInputElement) return TEXT_INPUT_TYPES.has(element.type)
  if (element instanceof HTMLTextAreaElement) return true
  return element instanceof HTMLElement && element.isContentEditable
}

function keepInView(field: Element | null) {
  // This runs a frame after it was requested, when the focus may already have moved elsewhere.
  if (field !== null && field === document.activeElement && isEditableTextField(field)) {
    field.scrollIntoView({ block: 'nearest' })
  }
}

function measureInset(viewport: VisualViewport) {
  const focused = document.activeElement
  // With a window of 800, a viewport of 450 and an offset of 50, 300 pixels are covered. Without a
  // focused text field the inset is 0 whatever the sizes, and a viewport taller than the window
  // gives 0 instead of a negative number.
  const inset = isEditableTextField(focused)
    ? Math.max(0, Math.round(window.innerHeight - viewport.height - viewport.offsetTop))
    : 0
  if (inset === keyboardInset.value) return // setting the property restyles the whole page
  keyboardInset.value = inset
  document.documentElement.style.setProperty('--keyboard-inset', `${inset}px`)
  // A scroll still pending belongs to an older inset; cancelling it leaves one scroll per frame,
  // and none once the inset is back at 0.
  cancelAnimationFrame(pendingScroll)
  if (inset > 0) pendingScroll = requestAnimationFrame(() => keepInView(focused))
}

/** How many pixels of the page the on-screen keyboard covers; 0 in native shells, which shrink the page. */
export function useKeyboardInset() {
  const viewport = window.visualViewport
  if (!measuring && !isNative() && viewport) {
    measuring = true
    const measure = () => measureInset(viewport)
    viewport.addEventListener('resize', measure)
    viewport.addEventListener('scroll', measure)
    // The inset depends on the focused element too, so a change of focus has to measure again even
    // if the viewport keeps its size.
    document.addEventListener('focusin', measure)
    document.addEventListener('focusout', measure)
    measure()
  }
  return { keyboardInset: readonly(keyboardInset) }
}

export function watchNativeKeyboard(): void {
  const keyboard = getNativeKeyboard()
  const tell = (isOpen: boolean) => () => void (nativeKeyboardOpen.value = isOpen)
  // The events before and after the animation set the same value, so whichever comes first takes
  // effect and the other changes nothing.
  void keyboard.addListener('keyboardWillShow', tell(true))
  void keyboard.addListener('keyboardDidShow', tell(true))
  void keyboard.addListener('keyboardWillHide', tell(false))
  void keyboard.addListener('keyboardDidHide', tell(false))
}

function follow(open: boolean) {
  if (open) {
    // Reopening within the 250 ms cancels the pending closing, so the ref never turns false
    // between two fields.
    clearTimeout(closingTimer)
    closingTimer = undefined
    keyboardOpen.value = true
  } else if (keyboardOpen.value && closingTimer === undefined) {
    // A timer starts only if the keyboard counted as open and none is running, so repeated closing
    // signals don't prolong the delay.
    closingTimer = setTimeout(() => {
      closingTimer = undefined
      keyboardOpen.value = false
    }, CLOSING_DELAY)
  }
}

/** Whether the on-screen keyboard is open. Stays true while the focus moves between fields. */
export function useKeyboardOpen() {
  if (!watching) {
    watching = true
    useKeyboardInset()
    // The detached scope keeps the watcher alive after the component that called first is
    // unmounted; later callers rely on it and don't create another.
    effectScope(true).run(() =>
      watch(() => nativeKeyboardOpen.value || keyboardInset.value > 0, follow, { immediate: true }),
    )
    if (isNative()) watchNativeKeyboard()
  }
  return readonly(keyboardOpen)
}

export async function dismissSoftKeyboard() {
  const focused = document.activeElement
  // In a browser, taking the focus away is the only step; a native shell is also asked to hide the
  // keyboard.
  if (focused instanceof HTMLElement) focused.blur()
  if (!isNative()) return
  try {
    await getNativeKeyboard().hide()
  } catch {
    // Ignore failures: blurring the field has already asked the system to hide the keyboard.
  }
}

/** Scrolls the focused field into view in native shells, whose web view shrinks for the keyboard. */
export function installKeyboardScrollIntoView() {
  if (!('ResizeObserver' in window)) return
  // The observer also reports once when observation starts, so a field that already has the focus
  // is scrolled into view then too.
  const observer = new ResizeObserver(() => {
    requestAnimationFrame(() => keepInView(document.activeElement))
  })
  observer.observe(document.documentElement)
}
