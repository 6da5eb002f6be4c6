import { reactive } from 'vue'
import { useRouter } from 'vue-router'

import { useConfirmDialog } from '../confirm'

export interface TemplateSummary {
  id: string
  name: string
  createdOnUtc: string
}

interface TemplateListPage {
  deleteTemplate: (id: string) => Promise<unknown>
  routeEditorName: string
  confirmTitle: string
}

export const NEW_TEMPLATE = 'new'

/** State and actions of a page that lists templates of one kind. */
export function useTemplateListPage({
  deleteTemplate,
  routeEditorName,
  confirmTitle,
}: TemplateListPage) {
  const router = useRouter()
  const { confirm } = useConfirmDialog()
  /** Deleted templates are hidden at once, as the list contains them until it is reloaded. */
  const deletedIds = reactive(new Set<string>())

  async function handleDelete({ id, name }: TemplateSummary): Promise<void> {
    const isWanted = await confirm({
      title: confirmTitle,
      description: `Шаблон "${name}" будет удалён. Это действие нельзя отменить.`,
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (!isWanted) return
    deletedIds.add(id)
    try {
      await deleteTemplate(id)
    } catch {
      deletedIds.delete(id) // the write has shown the error
    }
  }

  const handleEdit = (templateId: string) =>
    router.push({ name: routeEditorName, params: { templateId } })

  return { deletedIds, handleDelete, handleEdit, handleCreate: () => handleEdit(NEW_TEMPLATE) }
}
