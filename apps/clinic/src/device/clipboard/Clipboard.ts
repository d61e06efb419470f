/** The pictures that were copied last, as files. Rejects when the user or the browser refuses. */
export type ReadCopiedPictures = () => Promise<File[]>;
