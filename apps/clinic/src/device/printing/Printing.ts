export type Printing = {
  /** Opens the print dialog for a document; it is over when the dialog is. */
  print(html: string): Promise<void>;
  /** Makes a PDF file. Unsupported in browsers: their print dialog saves one. */
  toPdf: ((html: string) => Promise<Uint8Array>) | 'unsupported';
};
