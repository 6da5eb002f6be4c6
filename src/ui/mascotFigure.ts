/** The left half of the figure, one character per pixel; the right half mirrors it. */
const HALF = `
.oooo.........
.oaao.........
.oaao.oooo....
ooaaooossooooo
ooaaooossooooo
.oaao.osso....
.oaao.osso.ooo
.oooo.ossokkkk
......ossokkkk
......ossoksss
......ossossks
......ossoksss
......ossosskk
......osssosss
......ossssaoo
.......ossssaa
.......oossaaa
.........osaaa
.........oaaaa
........okkkkk
........oaaaaa
.......oaaaaaa
......oaaaaaao
......ossssoo.
.....ossssoo..
.....osssso...
....okkkkko...
...ooooooooo..`

/** Rows of colour codes: outline, black, accent, skin; a dot is transparent. */
export const MASCOT_FIGURE: readonly string[] = HALF.trim()
  .split('\n')
  .map((half) => half + [...half].toReversed().join(''))
