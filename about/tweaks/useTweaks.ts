import { shallowRef, type ShallowRef } from 'vue'

export interface Tweaks {
  heroVariant: number
  /** The speed of scroll animations: 2 is twice as fast. */
  speed: number
}

export interface SetTweak {
  <Key extends keyof Tweaks>(key: Key, value: Tweaks[Key]): void
  (edits: Partial<Tweaks>): void
}

/** Settings that the framing editor can change. The editor stores them, not the page. */
export function useTweaks(defaults: Tweaks): { tweaks: ShallowRef<Tweaks>; setTweak: SetTweak } {
  const tweaks = shallowRef(defaults)

  function setTweak(keyOrEdits: keyof Tweaks | Partial<Tweaks>, value?: unknown): void {
    const edits = typeof keyOrEdits === 'object' ? keyOrEdits : { [keyOrEdits]: value }
    tweaks.value = { ...tweaks.value, ...edits }
    parent.postMessage({ type: '__edit_mode_set_keys', edits }, '*')
  }

  return { tweaks, setTweak }
}
