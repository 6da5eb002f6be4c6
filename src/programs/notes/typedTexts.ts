import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'

import { registerUnsafeWork } from '@/core/unsafeWork'

/** What was being typed when its exercise went out of sight, by the field that it belongs to. */
type TypedTexts = Map<string, string>

const typedTexts: InjectionKey<TypedTexts> = Symbol('typed texts')

export function keepTypedTexts(): void {
  const texts: TypedTexts = new Map()
  provide(typedTexts, texts)
  onScopeDispose(registerUnsafeWork(() => texts.size > 0))
}

export const useTypedTexts = (): TypedTexts => inject(typedTexts, () => new Map(), true)
