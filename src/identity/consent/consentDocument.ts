/** The document with the wording of every consent, as Markdown; start-up hands in its loader. */
export type ConsentDocumentLoader = () => Promise<string>

let load: ConsentDocumentLoader = () => Promise.reject(new Error('No consent document is set'))

export function setConsentDocumentLoader(loader: ConsentDocumentLoader): void {
  load = loader
}

export const loadConsentDocument: ConsentDocumentLoader = () => load()
