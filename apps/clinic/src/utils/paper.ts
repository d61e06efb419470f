/** The paper on which lists are printed and saved as PDF. Browsers learn it from the document, iPhones only beside it. */
export const PAPER = { css: 'A4 landscape', widthMm: 297, heightMm: 210, marginMm: 12 };
