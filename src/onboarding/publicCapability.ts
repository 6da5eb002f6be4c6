import { readonly, shallowReactive, toRef, watchEffect, type Ref } from 'vue'

import { tabValues } from '@/core/webStorage'

export type PublicCapabilityKind = 'invitation' | 'onboarding'

/** The secret code of a public link, which is removed from the address bar before the page opens. */
export interface PublicCapability {
  code: string
  /** Created at every opening of a link; used in query keys in place of the secret code. */
  id: string
  /** A registration was sent and not answered: the account may exist, also after a reload. */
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

/** Marks the link as used for an account, so that its page leads to the sign-in. */
export function finishSignUp(kind: PublicCapabilityKind, id: string): void {
  clearPublicCapability(kind, id)
  tabValues.write(SIGNED_UP, '1')
}

export const hasSignedUpHere = (): boolean => tabValues.read(SIGNED_UP) !== null

/** Stores the code of an opened link. An invalid code removes an earlier one. */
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

/** Forgets a used or invalid link, unless another one was opened since. */
export function clearPublicCapability(kind: PublicCapabilityKind, id: string): void {
  if (held[kind]?.id === id) held[kind] = null
  if (readStored(kind)?.id === id) writeStored(kind, null)
}

const opened = shallowReactive<Record<PublicCapabilityKind, PublicCapability | null>>({
  invitation: null,
  onboarding: null,
})

/** The link opened last on this page, also after it was used, as people may return to it. */
export function useOpenedLink(kind: PublicCapabilityKind): Readonly<Ref<PublicCapability | null>> {
  const current = usePublicCapability(kind)
  watchEffect(() => {
    if (current.value) opened[kind] = current.value
  })
  return readonly(toRef(opened, kind))
}
