import { inject, provide, type InjectionKey } from 'vue'

/** What was being typed when its exercise went out of sight, by the field that it belongs to. */
type TypedTexts = Map<string, string>

const typedTexts: InjectionKey<TypedTexts> = Symbol('typed texts')

export const keepTypedTexts = (): void => provide(typedTexts, new Map())

export const useTypedTexts = (): TypedTexts => inject(typedTexts, () => new Map(), true)
