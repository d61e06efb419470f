export type Printing = {
  /** Opens the print dialog for a document. Phones go on while it is open. */
  print(html: string): Promise<void>;
  /** Makes a PDF file. Unsupported in browsers: their print dialog saves one. */
  toPdf: ((html: string) => Promise<Uint8Array>) | 'unsupported';
};
