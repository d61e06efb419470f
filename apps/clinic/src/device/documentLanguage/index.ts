/** Only a page has a language of its own. */
export const useDocumentLanguage = (_language: string, _options?: { fallback?: boolean }) => {};
