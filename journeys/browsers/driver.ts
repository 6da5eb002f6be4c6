/** The functions that differ between browsers. */
export interface Driver {
  open: (address: string) => Promise<void>
  /** Evaluates an expression in the page. Its value must be JSON. */
  evaluate: (expression: string) => Promise<unknown>
  click: (x: number, y: number) => Promise<void>
  type: (text: string) => Promise<void>
  /** Selects the field's content, so that typing replaces it. */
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
