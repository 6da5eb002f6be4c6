/*
 * Keeps the four daily targets in one ref and derives from it what a form shows beside them:
 * errors, warnings, counted calories, their deviation, energy shares and fitting carbs. Typed
 * numbers, presets, calorie steps and resets all go through `change`, which replaces the whole
 * value, so the derived values follow. In automatic mode `change` also overwrites the calories
 * with those counted from the macros.
 */
import { computed, reactive, ref, type Ref } from 'vue'

import {
  applyMacroPreset,
  countCalories,
  findFittingCarbs,
  MACRO_PRESETS,
  macroBoundError,
  macroBoundWarning,
  scaleTargets,
  splitEnergy,
  type MacroField,
  type MacroPreset,
  type TypedMacros,
} from '@/domain/macroTargets'
import { roundToHundredths } from '@/domain/nutrition'

type Texts = Record<MacroField, string | undefined>

const checkFields = (
  macros: TypedMacros,
  check: (field: MacroField, value: number | null) => string | undefined,
): Texts => ({
  calories: check('calories', macros.calories),
  protein: check('protein', macros.protein),
  fat: check('fat', macros.fat),
  carbs: check('carbs', macros.carbs),
})

/**
 * Editing of daily targets. A form that keeps the numbers itself passes its ref, whose value is replaced
 * as a whole by each change.
 */
export function useMacroCalculation(
  typed: Ref<TypedMacros> = ref({ calories: 0, protein: 0, fat: 0, carbs: 0 }),
) {
  const isAutomatic = ref(false)

  function change(changed: Partial<TypedMacros>): void {
    const macros = { ...typed.value, ...changed }
    // In automatic mode the counted calories win over any calories in `changed`, so a caller can't
    // set them directly.
    typed.value = isAutomatic.value ? { ...macros, calories: countCalories(macros) } : macros
  }

  const field = (name: MacroField) =>
    computed({
      get: () => typed.value[name],
      set: (value) => change({ [name]: value }),
    })

  const autoCalories = computed({
    get: () => isAutomatic.value,
    set(isOn) {
      isAutomatic.value = isOn
      // The empty change recounts the calories as soon as the mode is turned on. Turning it off
      // keeps the last counted number as an ordinary entry.
      change({})
    },
  })

  const errors = computed(() => checkFields(typed.value, macroBoundError))
  const warnings = computed(() => checkFields(typed.value, macroBoundWarning))

  const calculatedCalories = computed(() => countCalories(typed.value))
  const calories = computed(() => typed.value.calories ?? 0)
  const showDeviation = computed(
    () => !isAutomatic.value && calories.value > 0 && calculatedCalories.value > 0,
  )
  // Positive if the macros give more than the target: 2000 entered and 2100 counted make abs 100
  // and pct 5. The check comes first because it also rules out a division by zero calories.
  const deviation = computed(() => {
    if (!showDeviation.value) return { abs: 0, pct: 0 }
    const abs = roundToHundredths(calculatedCalories.value - calories.value)
    return { abs, pct: (abs / calories.value) * 100 }
  })
  // Both limits are inclusive and the sign doesn't matter: 5 is still 'success', -10 still
  // 'warning', 10.1 an 'error'.
  const deviationColor = computed(() => {
    const distance = Math.abs(deviation.value.pct)
    if (distance <= 5) return 'success'
    return distance <= 10 ? 'warning' : 'error'
  })

  const percents = computed(() => splitEnergy(typed.value))
  const calculatedCarbs = computed(() => findFittingCarbs(typed.value))
  // Carbs are fitted to the entered calories, which automatic mode doesn't have, as there the
  // calories follow the macros. Empty protein or fat counts as 0.
  const canFillCarbs = computed(() => {
    const { protein, fat } = typed.value
    const isPossible = (protein ?? 0) >= 0 && (fat ?? 0) >= 0 && calculatedCarbs.value > 0
    return !isAutomatic.value && calories.value > 0 && isPossible
  })

  return reactive({
    calories: field('calories'),
    protein: field('protein'),
    fat: field('fat'),
    carbs: field('carbs'),
    autoCalories,
    calculatedCalories,
    errors,
    warnings,
    hasHardErrors: computed(() => Object.values(errors.value).some(Boolean)),
    showDeviation,
    deviation,
    deviationColor,
    showPercents: computed(() => {
      const { protein, fat, carbs } = typed.value
      return [protein, fat, carbs].every((grams) => (grams ?? 0) > 0)
    }),
    pctProtein: computed(() => percents.value.protein),
    pctFat: computed(() => percents.value.fat),
    pctCarbs: computed(() => percents.value.carbs),
    calculatedCarbs,
    canFillCarbs,
    fillCarbs(): void {
      if (canFillCarbs.value) change({ carbs: calculatedCarbs.value })
    },
    presets: MACRO_PRESETS,
    applyPreset(preset: MacroPreset): void {
      // With automatic calories the preset divides up what the current macros add up to, otherwise
      // the entered target. Without either there is nothing to divide.
      const base = isAutomatic.value ? calculatedCalories.value : calories.value
      if (base > 0) change(applyMacroPreset(base, preset))
    },
    /** Changes the calories, and the macros in proportion. */
    adjustCalories(delta: number): void {
      // Zero calories give no ratio to scale by. From 2000, a delta of -100 scales by 0.95; a
      // delta of -2500 stops at 0, after which further steps do nothing until calories are entered
      // again.
      if (calories.value <= 0) return
      const adjusted = Math.max(0, calories.value + delta)
      change({ ...scaleTargets(typed.value, adjusted / calories.value), calories: adjusted })
    },
    reset({ calories, protein, fat, carbs }: TypedMacros): void {
      // Must come before `change`, which would otherwise replace the given calories by the counted
      // ones.
      isAutomatic.value = false
      change({ calories, protein, fat, carbs })
    },
  })
}

export type MacroCalculation = ReturnType<typeof useMacroCalculation>
