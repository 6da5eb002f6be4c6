/*
 * Checks the rules for a typed food: conversion to 100 g, impossible values and unlikely ones.
 * Each case changes a few fields of one faultless draft, so a message can only come from the
 * change.
 */
import { expect, test } from 'vitest'

import { findFoodFaults, listDoubts, toFoodInput, type FoodDraft } from './foodDraft'

/**
 * The name has spaces around it to show that they are trimmed on saving.
 */
const draft: FoodDraft = {
  basis: 'per100',
  name: ' Сырники ',
  brand: '',
  calories: 230,
  protein: 15,
  fat: 9,
  carbs: 22,
  fiber: null,
  serving: null,
  unit: 'g',
}

/**
 * Drops the field names and the undefined entries, leaving the texts alone.
 */
const listFaults = (changes: Partial<FoodDraft>, isForDiary = false) =>
  Object.values(findFoodFaults({ ...draft, ...changes }, isForDiary)).filter(Boolean)

// A 50 g serving doubles each value, fibre included.
test('the values of a serving are stored for 100 g', () => {
  const serving = { calories: 200, protein: 10, fat: 5, carbs: 30, fiber: 1.5, serving: 50 }
  expect(toFoodInput({ ...draft, ...serving, basis: 'perServing' })).toEqual({
    name: 'Сырники',
    brand: null,
    calories: 400,
    protein: 20,
    fat: 10,
    carbs: 60,
    fiber: 3,
    servingGrams: 50,
    quantityUnit: 'g',
  })
})

// Each case must yield exactly one fault. For the 20 ml serving the nutrients are lowered to 1 g,
// because the draft's 22 g of carbs would become 110 g per 100 ml and add faults; its 200 kcal
// become 1000.
test.each<[Partial<FoodDraft>, string]>([
  [{ name: '  ' }, 'Введите название'],
  [{ calories: 901 }, 'Максимум 900 ккал на 100 г'],
  [
    { calories: 200, basis: 'perServing', serving: 20, unit: 'ml', protein: 1, fat: 1, carbs: 1 },
    'Максимум 900 ккал на 100 мл (получается на 100 мл)',
  ],
  [{ fat: -1 }, 'Не может быть отрицательным'],
  [{ fiber: 101 }, 'От 0 до 100 г на 100 г/мл'],
  [{ serving: 0 }, 'Должно быть больше 0'],
  [{ serving: 5001 }, 'Слишком большая порция'],
  [{ basis: 'perServing' }, 'Укажите размер порции — без него не пересчитать на 100 г'],
  [
    { protein: 50, fat: 40, carbs: 25 },
    'Сумма Б+Ж+У = 115.0 г на 100 г. Это физически невозможно — больше 100 г макросов в 100 г продукта.',
  ],
])('%j can not be', (changes, fault) => {
  expect(listFaults(changes)).toEqual([fault])
})

test('what goes to the diary at once needs a serving', () => {
  expect(listFaults({})).toEqual([])
  expect(listFaults({}, true)).toEqual(['Укажите порцию — добавим в дневник'])
})

// The first sum, 40 + 35 + 30 = 105, lies between doubtful and impossible, and its calories are
// close enough to raise no second doubt.
test('unlikely values are doubted, and may be right', () => {
  expect(listDoubts(draft)).toEqual([])
  const dense = { calories: 640, protein: 40, fat: 35, carbs: 30 }
  expect(listDoubts({ ...draft, ...dense })).toEqual([
    'Сумма Б+Ж+У = 105.0 г на 100 г. Чуть выше 100 г — проверьте маркировку.',
  ])
  expect(listDoubts({ ...draft, calories: 100, protein: 10, fat: 10, carbs: 10 })).toEqual([
    'По БЖУ должно быть ~170 ккал, а вы указали 100. Расхождение 70%.',
  ])
})
