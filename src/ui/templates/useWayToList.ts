import { useRouter } from 'vue-router'

/** Back to the list, which the browser's history then holds only once. */
export function useWayToList(listName: string): () => void {
  const router = useRouter()
  const list = router.resolve({ name: listName }).fullPath
  return () => {
    if (router.options.history.state.back === list) router.back()
    else void router.replace(list)
  }
}
