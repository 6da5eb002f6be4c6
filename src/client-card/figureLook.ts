/** On phones, `isStacked` puts the label below its figure, for rows with several figures. */
export const figureLook = (isStacked: boolean): string =>
  `flex bg-card px-3 whitespace-nowrap max-[359px]:gap-x-1 max-[359px]:px-2 lg:flex-row lg:flex-wrap lg:justify-start lg:items-baseline lg:gap-x-2 lg:py-2 xl:px-4 ${
    isStacked ? 'flex-col justify-center' : 'items-baseline gap-x-1.5 py-2.5'
  }`
