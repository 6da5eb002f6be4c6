/*
 * Remembers which exercises are selected by the ids of their entries, not by the blocks
 * themselves, so the selection outlives a rebuilt list of blocks. The selected blocks, the
 * superset count and the button's label are derived from those ids and the current blocks. Changes
 * go through select, which replaces the whole set.
 */
import { computed, ref, watch, type Ref } from 'vue'

import { listEntryIds, type ExerciseBlock } from './exerciseBlocks'

/**
 * One superset and two single exercises give a count of 1, so the singles are added to that
 * superset.
 */
const describeGrouping = (supersetCount: number): string => {
  if (supersetCount === 0) return 'Объединить в суперсет'
  return supersetCount === 1 ? 'Добавить в суперсет' : 'Объединить суперсеты'
}

/** The selection of exercises for a new superset. */
export function useSupersetSelection(blocks: Readonly<Ref<readonly ExerciseBlock[]>>) {
  const entryIds = ref<ReadonlySet<string>>(new Set())

  // One known entry id is enough to select its whole block.
  const selectedBlocks = computed(() =>
    blocks.value.filter(({ entries }) => entries.some(({ id }) => entryIds.value.has(id))),
  )
  const supersetCount = computed(
    () => selectedBlocks.value.filter(({ groupId }) => groupId !== null).length,
  )

  const select = (selected: readonly ExerciseBlock[]): void =>
    void (entryIds.value = new Set(listEntryIds(selected)))

  // Deselects deleted exercises, and selects those that have joined a selected superset.
  watch(blocks, () => entryIds.value.size > 0 && select(selectedBlocks.value))

  // Compares by identity, so the block has to come from the current list.
  const isSelected = (block: ExerciseBlock): boolean => selectedBlocks.value.includes(block)

  function toggle(block: ExerciseBlock): void {
    select(
      isSelected(block)
        ? selectedBlocks.value.filter((selected) => selected !== block)
        : [...selectedBlocks.value, block],
    )
  }

  return {
    /** In the order of the day. */
    entryIds: computed(() => listEntryIds(selectedBlocks.value)),
    canGroup: computed(() => selectedBlocks.value.length > 1),
    includesSuperset: computed(() => supersetCount.value > 0),
    actionLabel: computed(() => describeGrouping(supersetCount.value)),
    isSelected,
    toggle,
    clear: () => select([]),
  }
}
