import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'

import { guardAtSignOut } from '@/core/inputAtRisk'
import { registerUnsafeWork } from '@/core/unsafeWork'

/** Unsaved texts by field, kept while another day is shown. */
type TypedTexts = Map<string, string>

const typedTexts: InjectionKey<TypedTexts> = Symbol('typed texts')

export function keepTypedTexts(): void {
  const texts: TypedTexts = new Map()
  provide(typedTexts, texts)
  const hasTexts = (): boolean => texts.size > 0
  onScopeDispose(registerUnsafeWork(hasTexts))
  guardAtSignOut({ isAtRisk: hasTexts })
}

export const useTypedTexts = (): TypedTexts => inject(typedTexts, () => new Map(), true)
