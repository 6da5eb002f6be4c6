import { ref, shallowRef, watch } from 'vue'

type Address = string | null | undefined

/** Names the file at an address, whose query is only a signature. */
export const fileOf = (address: Address): string | undefined => address?.split('?', 1)[0]

/**
 * The service signs the addresses of files anew in each answer, and for a limited time. The address in use
 * stays until it fails, so that nothing loads or plays again; then the newest one takes over.
 */
export function useSignedAddress(getNewest: () => Address) {
  const address = shallowRef(getNewest())
  /** Whether the newest address has failed, too. */
  const hasFailed = ref(false)

  function takeNewest(): void {
    address.value = getNewest()
    hasFailed.value = false
  }
  watch(getNewest, (newest) => {
    if (hasFailed.value || fileOf(newest) !== fileOf(address.value)) takeNewest()
  })

  return {
    address,
    hasFailed,
    /** To be called when the address didn't load. */
    replace(): void {
      if (address.value === getNewest()) hasFailed.value = true
      else takeNewest()
    },
  }
}
