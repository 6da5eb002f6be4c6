/*
 * Gives some sample people foods of their own and favourites from the base. `seedKitchens` goes
 * through `kitchens` by person, stores each own food under that person's id and links the
 * favourites by name.
 */
import { addDays } from '../../dates'
import { idFor } from '../../ids'
import { clientId } from '../../seeds/person'
import { baseFoodId, keepBaseFood } from '../catalogue'
import type { BaseFood } from '../catalogue/food'
import { favoriteId, favorites } from '../foods'

/**
 * Favourites are names of base foods, turned into ids by `baseFoodId`; own foods do not belong in
 * that list.
 */
interface Kitchen {
  own: BaseFood[]
  favorites: string[]
}

/** What people cook themselves and what they like, by their keys. */
const kitchens: Record<string, Kitchen> = {
  anna: {
    own: [
      ['Голубцы бабушкины', [118, 8.4, 5.6, 8.3, 1.4], 220],
      ['Панкейки на рисовой муке', [196, 9.2, 5.1, 28, 1.1], 120],
      ['Запеканка творожная без сахара', [142, 15.1, 4.8, 9.6], 150],
    ],
    favorites: [
      'Овсянка на молоке',
      'Творог 5 %',
      'Куриная грудка запечённая',
      'Капучино',
      'Батончик протеиновый, арахис и карамель',
    ],
  },
  dmitry: {
    own: [['Плов по-домашнему с говядиной', [192, 9.8, 8.1, 20, 0.9], 350]],
    favorites: ['Рис белый варёный', 'Протеин сывороточный, шоколад'],
  },
  ilya: {
    own: [['Гейнер домашний: банан, овсянка, арахис', [128, 6.2, 4.4, 16.3, 1.7], 400]],
    favorites: ['Гречка варёная', 'Арахисовая паста без сахара'],
  },
}

export function seedKitchens(today: string): void {
  for (const [key, { own, favorites: names }] of Object.entries(kitchens)) {
    const ownerId = clientId(key)
    // The id is built from the person's key and the food's name, so renaming a food changes its
    // id.
    for (const food of own) keepBaseFood(idFor('food', key, food[0]), food, { ownerId })
    for (const [index, name] of names.entries()) {
      const foodId = baseFoodId(name)
      // Six days apart, starting 40 days ago: the second is 34 days ago, the fifth 16. An eighth
      // name would fall after today.
      const favoritedOnUtc = `${addDays(today, index * 6 - 40)}T09:10:00.000Z`
      favorites.put({ id: favoriteId(ownerId, foodId), ownerId, foodId, favoritedOnUtc })
    }
  }
}
