export interface GlobalSearchItem {
  id: string
  title: string
  subtitle?: string
  meta?: {
    /** Of an assigned program. */
    clientId?: string
    /** Of a page of the application. */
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
