import { useRouter } from 'vue-router'

/** Goes back in the history if the list was the previous page; otherwise the list replaces this page. */
export function useWayToList(listName: string): () => void {
  const router = useRouter()
  const list = router.resolve({ name: listName }).fullPath
  return () => {
    if (router.options.history.state.back === list) router.back()
    else void router.replace(list)
  }
}
