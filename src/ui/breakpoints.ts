/*
 * Shares one pair of viewport queries, up to 1023px and from 1024px, among its callers.
 */
import { useMediaQuery } from '@vueuse/core'

const isMobile = useMediaQuery('(max-width: 1023px)')
const isDesktop = useMediaQuery('(min-width: 1024px)')

export function useBreakpoints() {
  return { isMobile, isDesktop }
}
