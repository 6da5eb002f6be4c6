import { computed, watch } from 'vue'

import type { RedFlag, RedFlagEpisodeUpdate } from '@/domain/redFlag'
import { toast } from '@/ui/toast'
import { useForm } from '@/ui/useForm'

import { useUpdateRedFlagEpisode } from '../queries'

type Decision = Omit<RedFlagEpisodeUpdate, 'note'>

/** The trainer's decisions on a signal. A typed note is saved with any of them. */
export function useTriage(flag: () => RedFlag) {
  const { mutateAsync } = useUpdateRedFlagEpisode()
  let decision: Decision = { status: 'new' }

  const { values, isChanged, isSaving, restart, submit } = useForm({
    begin: () => ({ note: flag().note ?? '' }),
    save: ({ note }) =>
      mutateAsync({
        episodeId: flag().episodeId ?? '',
        payload: { ...decision, note: note.trim() || null },
      }),
  })
  watch(
    () => flag().note,
    () => {
      if (!isChanged.value) restart()
    },
  )

  async function decide(event: Event, next: Decision, success: string): Promise<void> {
    decision = next
    if (!(await submit(event))) return
    restart() // shows the note as the service has stored it
    toast.success(success)
  }

  const note = computed({
    get: () => values.value.note,
    set: (text) => (values.value = { note: text }),
  })
  return { note, isSaving, decide }
}
