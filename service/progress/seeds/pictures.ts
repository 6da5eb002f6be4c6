/*
 * Draws the seeded portraits and progress photos out of thick strokes. A storage key carries what
 * a picture depends on: portraitKey and figureKey write it, and drawPicture parses it, finds the
 * person, has the strokes painted and returns the encoded image. The colours come from a generator
 * seeded with the person's key, which is why nothing about them needs to be stored. The key
 * builders and the two patterns near the end describe the same format and must change together.
 */
import { characterOf, type Person } from '../../seeds/person'
import { createRandom } from '../../seeds/random'
import { rosters } from '../../seeds/roster'
import { paint, type Colour, type Picture, type Stroke } from './painting'
import { develop } from './photo'
import { toPng } from './png'

const SKINS: Colour[] = [
  [241, 205, 178],
  [226, 178, 146],
  [250, 219, 196],
]
const HAIRS: Colour[] = [
  [58, 40, 32],
  [122, 78, 44],
  [214, 168, 98],
  [34, 32, 38],
]
const CLOTHES: Colour[] = [
  [66, 99, 160],
  [190, 78, 84],
  [62, 133, 112],
  [112, 84, 152],
]
const DARK: Colour = [48, 44, 52]
const LIPS: Colour = [168, 74, 78]

type Point = [x: number, y: number]

const stroke = (from: Point, to: Point, start: number, end: number, colour: Colour): Stroke => ({
  from,
  to,
  radius: [start, end],
  colour,
})

/** A person's colours, the same in all pictures. */
function looksOf(key: string): { skin: Colour; hair: Colour; clothes: Colour } {
  const random = createRandom(`looks ${key}`)
  return { skin: random.pick(SKINS), hair: random.pick(HAIRS), clothes: random.pick(CLOTHES) }
}

function paintPortrait(key: string, hairstyle: Person['portrait']): Picture {
  const { skin, hair, clothes } = looksOf(key)
  // Comes first in the list of strokes, so that the clothes, neck and face cover it and the hair
  // shows only around them.
  const long = stroke([120, 96], [120, 176], 60, 54, hair)
  return paint({
    width: 240,
    height: 240,
    background: [
      [236, 226, 210],
      [205, 214, 222],
    ],
    strokes: [
      ...(hairstyle === 'longHair' ? [long] : []),
      stroke([66, 256], [174, 256], 54, 54, clothes),
      stroke([120, 150], [120, 200], 19, 22, skin),
      stroke([120, 88], [120, 92], 53, 51, hair),
      stroke([120, 106], [120, 126], 44, 36, skin),
      stroke([88, 74], [150, 66], 15, 18, hair),
      stroke([103, 112], [103, 114], 4, 4, DARK),
      stroke([137, 112], [137, 114], 4, 4, DARK),
      stroke([109, 133], [115, 138], 1.8, 1.8, LIPS),
      stroke([115, 138], [125, 138], 1.8, 1.8, LIPS),
      stroke([125, 138], [131, 133], 1.8, 1.8, LIPS),
    ],
  })
}

const FRONT = 1
const SIDE = 2
const BACK = 3
const ABS = 4
const LOWER_BACK = 5

function paintLegs(pose: number, size: number, skin: Colour): Stroke[] {
  // Seen from the side, the legs stand at x 175 and 185 and nearly cover each other; otherwise at
  // 161 and 199.
  const spread = pose === SIDE ? 5 : 19
  return [180 - spread, 180 + spread].flatMap((x) => [
    stroke([x, 262], [x, 350], 20 * size, 13, skin),
    stroke([x, 350], [x, 432], 13, 8, skin),
  ])
}

function paintArms(pose: number, size: number, skin: Colour): Stroke[] {
  // For size 1 this is 46, so the arms start at x 134 and 226 and end at 122 and 238. From the
  // side the factor is 0, which leaves one arm hanging straight down at x 180.
  const shoulder = 34 + size * 12
  const sides = pose === SIDE ? [0] : [-1, 1]
  return sides.flatMap((side) => [
    stroke([180 + side * shoulder, 142], [180 + side * (shoulder + 8), 206], 12 * size, 9, skin),
    stroke([180 + side * (shoulder + 8), 206], [180 + side * (shoulder + 12), 268], 9, 7, skin),
  ])
}

/** Zooms in on the middle of the body. */
function comeCloser({ from, to, radius: [start, end], colour }: Stroke): Stroke {
  // Moves the point (180, 200) to the centre of the 360 by 480 canvas and scales distances from it
  // by 2.3. The head at y 62 lands at about -77, outside the picture.
  const move = ([x, y]: readonly [number, number]): Point => [
    180 + (x - 180) * 2.3,
    240 + (y - 200) * 2.3,
  ]
  return stroke(move(from), move(to), start * 2.3, end * 2.3, colour)
}

/** `size` is 1 for a slim person. */
function paintFigure(key: string, shownPose: number, size: number): Picture {
  const isCloseUp = shownPose === ABS || shownPose === LOWER_BACK
  // A close-up is the front or back pose enlarged, so the code below only has to tell FRONT, SIDE
  // and BACK apart.
  const pose = shownPose === ABS ? FRONT : shownPose === LOWER_BACK ? BACK : shownPose
  const { skin, hair, clothes } = looksOf(key)
  const depth = pose === SIDE ? 0.72 : 1
  const arms = paintArms(pose, size, skin)
  const face = stroke([pose === SIDE ? 188 : 180, 70], [182, 78], 22, 19, skin)
  // The order decides what covers what: arms lie behind the body, but in front of it from the
  // side, and the face goes over the hair. The waist grows with the square of size, faster than
  // the shoulders: at 1.155 its radius rises from 30 to about 40, theirs from 40 to 46.
  const strokes = [
    ...paintLegs(pose, size, skin),
    ...(pose === SIDE ? [] : arms),
    stroke([180, 92], [180, 120], 11, 13, skin),
    stroke([180, 150], [180, 222], 40 * depth * size, 30 * depth * size ** 2, skin),
    stroke([180, 150], [180, 176], 40.5 * depth * size, 37 * depth * size, clothes),
    stroke([180, 244], [180, 262], 36 * depth * size, 38 * depth * size, DARK),
    ...(pose === SIDE ? arms : []),
    stroke([180, 62], [180, 66], 27, 26, hair),
    ...(pose === BACK ? [] : [face]),
  ]
  return paint({
    width: 360,
    height: 480,
    background: [
      [226, 226, 230],
      [188, 192, 200],
    ],
    strokes: isCloseUp ? strokes.map(comeCloser) : strokes,
  })
}

export const portraitKey = (key: string): string => `seeds/portrait-${characterOf(key)}.png`

/**
 * Stages count from 0 to 3, and FIGURE repeats this range.
 */
const STAGES = 4

export function figureKey(key: string, pose: number, stage: number): string {
  return `seeds/progress-${characterOf(key)}-${pose}-${stage}.jpg`
}

/** The photos of a check-in. The figure changes over the months. */
export function progressPictures(
  { key, joined, sendsCloseUps }: Person,
  daysAgo: number,
): { poseId: number; url: string }[] {
  // With joined 200, daysAgo 200 gives stage 0, 90 gives floor(2.2) = 2, and 0 gives 4, which is
  // capped to 3. A daysAgo above joined would make the stage negative, and FIGURE would not match
  // the key.
  const stage = Math.min(STAGES - 1, Math.floor((1 - daysAgo / joined) * STAGES))
  const poseIds = [FRONT, SIDE, BACK, ...(sendsCloseUps ? [ABS, LOWER_BACK] : [])]
  return poseIds.map((poseId) => ({ poseId, url: figureKey(key, poseId, stage) }))
}

const PORTRAIT = /^seeds\/portrait-(\w+)\.png$/
const FIGURE = /^seeds\/progress-(\w+)-([1-5])-([0-3])\.jpg$/

/** Draws a seeded photo on request, so that none has to be stored. */
export function drawPicture(storageKey: string): Buffer | undefined {
  // A pattern that doesn't match leaves its names undefined, so the later lines can tell which
  // kind of key they got.
  const [, portraitOf] = PORTRAIT.exec(storageKey) ?? []
  if (portraitOf === 'marina') return toPng(paintPortrait(portraitOf, 'longHair'))
  const [, figureOf, pose, stage] = FIGURE.exec(storageKey) ?? []
  const people = [...rosters.marina, ...rosters.timur]
  const person = people.find(({ key }) => key === (portraitOf ?? figureOf))
  if (!person) return undefined
  if (portraitOf) return person.portrait && toPng(paintPortrait(portraitOf, person.portrait))
  // For someone who loses weight the stages run backwards: stage 0 gives fullness 3 and size
  // 1.155, stage 3 gives 0 and 1.05.
  const fullness = (person.weightChange ?? 0) < 0 ? STAGES - 1 - Number(stage) : Number(stage)
  return develop(paintFigure(person.key, Number(pose), 1.05 + fullness * 0.035))
}
