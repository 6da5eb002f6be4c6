import { readonly, shallowReactive, toRef, watchEffect, type Ref } from 'vue'

import { tabValues } from '@/core/webStorage'

export type PublicCapabilityKind = 'invitation' | 'onboarding'

/** The code of a public link, out of the address bar before its page opens. */
export interface PublicCapability {
  code: string
  /** New for every opening of a link: requests name it in place of the code. */
  id: string
  /** Somebody has signed up by it and has no answer yet: after a reload they may have an account. */
  isUnanswered?: true
}

const LONGEST_CODE = 256

const held = shallowReactive<Record<PublicCapabilityKind, PublicCapability | null>>({
  invitation: null,
  onboarding: null,
})

const storageKey = (kind: PublicCapabilityKind): string => `palvano:public-capability:${kind}`

function normalizeCode(value: unknown): string | null {
  const code = typeof value === 'string' ? value.trim() : ''
  return code.length > 0 && code.length <= LONGEST_CODE ? code : null
}

function parseCapability(text: string): PublicCapability | null {
  try {
    const { code: rawCode, id, isUnanswered } = JSON.parse(text)
    const code = normalizeCode(rawCode)
    if (!code || typeof id !== 'string' || !id) return null
    return { code, id, ...(isUnanswered === true && { isUnanswered }) }
  } catch {
    return null
  }
}

function readStored(kind: PublicCapabilityKind): PublicCapability | null {
  return parseCapability(tabValues.read(storageKey(kind)) ?? '')
}

function writeStored(kind: PublicCapabilityKind, capability: PublicCapability | null): void {
  if (capability) tabValues.write(storageKey(kind), JSON.stringify(capability))
  else tabValues.remove(storageKey(kind))
}

const SIGNED_UP = 'palvano:signed-up'

/** The link has made an account: whoever comes back to its page is on the way in. */
export function finishSignUp(kind: PublicCapabilityKind, id: string): void {
  clearPublicCapability(kind, id)
  tabValues.write(SIGNED_UP, '1')
}

export const hasSignedUpHere = (): boolean => tabValues.read(SIGNED_UP) !== null

/** A code that can't be one clears what an earlier link left. */
export function storePublicCapability(
  kind: PublicCapabilityKind,
  rawCode: unknown,
): PublicCapability | null {
  tabValues.remove(SIGNED_UP)
  const code = normalizeCode(rawCode)
  held[kind] = code ? { code, id: crypto.randomUUID() } : null
  writeStored(kind, held[kind])
  return held[kind]
}

export function usePublicCapability(
  kind: PublicCapabilityKind,
): Readonly<Ref<PublicCapability | null>> {
  held[kind] ??= readStored(kind)
  return readonly(toRef(held, kind))
}

export function markUnanswered(
  kind: PublicCapabilityKind,
  id: string,
  isUnanswered: boolean,
): void {
  const stored = readStored(kind)
  if (stored?.id !== id) return
  writeStored(kind, { code: stored.code, id, ...(isUnanswered && { isUnanswered }) })
}

/** The link has done its work, or never will. One that was opened since stays. */
export function clearPublicCapability(kind: PublicCapabilityKind, id: string): void {
  if (held[kind]?.id === id) held[kind] = null
  if (readStored(kind)?.id === id) writeStored(kind, null)
}

const opened = shallowReactive<Record<PublicCapabilityKind, PublicCapability | null>>({
  invitation: null,
  onboarding: null,
})

/** The link that this page opened last, also when its work is done: people may look in again. */
export function useOpenedLink(kind: PublicCapabilityKind): Readonly<Ref<PublicCapability | null>> {
  const current = usePublicCapability(kind)
  watchEffect(() => {
    if (current.value) opened[kind] = current.value
  })
  return readonly(toRef(opened, kind))
}
