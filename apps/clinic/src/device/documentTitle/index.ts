/** Phones name their screens themselves. */
export const useDocumentTitle = (_title: string | null) => {};
