/**
 * Loads the fonts while the page is still being prepared. Otherwise the first layout would use system fonts,
 * which takes twice as long, and be repeated when the fonts arrive.
 */
for (const family of ['Commissioner', "'Palvano Mono'"]) {
  // The characters are those of the Latin, the Cyrillic and the figures' file.
  document.fonts.load(`1em ${family}`, 'aя0').catch(() => undefined)
}
