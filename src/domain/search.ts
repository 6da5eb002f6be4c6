export interface GlobalSearchItem {
  id: string
  title: string
  subtitle?: string
  meta?: {
    /** The owner of an assigned program. */
    clientId?: string
    /** The path, when the result is a page of the application. */
    route?: string
  }
}

export interface GlobalSearchCategory {
  category:
    | 'clients'
    | 'exercises'
    | 'programTemplates'
    | 'assignedPrograms'
    | 'navigation'
    | (string & {})
  categoryLabel: string
  items: GlobalSearchItem[]
}

export interface GlobalSearchAnswer {
  categories: GlobalSearchCategory[]
}
