import { useQueryClient, type QueryClient } from '@tanstack/vue-query'
import { computed, inject, provide, shallowReactive, watch, type InjectionKey } from 'vue'

import { queryKeys } from '@/core/queryKeys'
import type { AssignedProgram } from '@/domain/program'
import { useUnsavedInput } from '@/ui/useUnsavedInput'

interface Place {
  programId: string
  entryId: string
  /** The kind of text. */
  name: string
}

interface TypedText extends Place {
  text: string
  saving?: Promise<unknown>
}

/** Unsaved texts by field. */
type TypedTexts = Map<string, TypedText>

const KEY: InjectionKey<TypedTexts> = Symbol('typed texts')

/** Whether the text's exercise may still exist: it may have been deleted with its text. */
function isThere(queryClient: QueryClient, { programId, entryId }: Place): boolean {
  const queryKey = queryKeys.programs.assignedDetail(programId)
  const program = queryClient.getQueryData<AssignedProgram | null>(queryKey)
  const entries = program?.trainingDays.flatMap(({ exercises }) => exercises)
  return program === undefined || Boolean(entries?.some(({ id }) => id === entryId))
}

/** Keeps typed texts while other days and programs of the client are shown. */
export function keepTypedTexts(): void {
  const queryClient = useQueryClient()
  const texts: TypedTexts = shallowReactive(new Map())
  provide(KEY, texts)
  useUnsavedInput({
    isChanged: () => [...texts.values()].some((text) => isThere(queryClient, text)),
    getSaving() {
      const running = [...texts.values()].flatMap(({ saving }) => saving ?? [])
      return running.length > 0 ? Promise.allSettled(running) : undefined
    },
    giveUp: () => texts.clear(),
  })
}

/** The text of one field. It stays when the field is removed, and also when it comes back while saving. */
export function useTypedText(place: Place, getStored: () => string | null | undefined) {
  const texts = inject(KEY, () => shallowReactive<TypedTexts>(new Map()), true)
  const field = JSON.stringify(place)
  const typed = computed(() => texts.get(field))

  const drop = (): void => void texts.delete(field)

  function type(text: string): void {
    if (text === (getStored() ?? '')) drop()
    else texts.set(field, { ...place, text })
  }

  watch(getStored, (stored) => {
    const isStored = typed.value?.text.trim() === (stored ?? '')
    if (isStored && !typed.value?.saving) drop() // saved although the answer was lost
  })

  /** Resolves to true if the text is stored. The write shows its own error. */
  async function save(write: (text: string) => Promise<unknown>): Promise<boolean> {
    if (!typed.value) return true // an unchanged text could replace a newer one
    if (typed.value.saving) return false
    const { text } = typed.value
    const saving = write(text.trim())
    texts.set(field, { ...place, text, saving })
    const isSaved = await saving.then(
      () => true,
      () => false,
    )
    if (texts.get(field)?.saving !== saving) return isSaved
    if (isSaved) drop()
    else type(text)
    return isSaved
  }

  return {
    text: computed({ get: () => typed.value?.text ?? getStored() ?? '', set: type }),
    isTyped: computed(() => typed.value !== undefined),
    isSaving: computed(() => typed.value?.saving !== undefined),
    drop,
    save,
  }
}

export type EditedText = ReturnType<typeof useTypedText>
