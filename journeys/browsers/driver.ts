/** What each browser does by itself; the rest is the same for all. */
export interface Driver {
  open: (address: string) => Promise<void>
  /** The value of an expression in the page, which has to survive JSON. */
  evaluate: (expression: string) => Promise<unknown>
  click: (x: number, y: number) => Promise<void>
  type: (text: string) => Promise<void>
  /** Selects what a field holds, so that typing replaces it. */
  selectAll: () => Promise<void>
  chooseFile: (path: string) => Promise<void>
  screenshot: () => Promise<Buffer>
  /** Errors that the pages have logged or thrown. */
  readErrors: () => string[]
  close: () => Promise<void>
}

export interface Size {
  width: number
  height: number
}
