import { useRouter } from 'vue-router'

/** Returns to the list by the browser's history if possible, so that it isn't added a second time. */
export function useWayToList(listName: string): () => void {
  const router = useRouter()
  const list = router.resolve({ name: listName }).fullPath
  return () => {
    if (router.options.history.state.back === list) router.back()
    else void router.replace(list)
  }
}
