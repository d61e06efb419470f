/** A file that can't be read; the message says to the user why. */
export class SpreadsheetError extends Error {}
