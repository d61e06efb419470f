/** They stand unseen in what is copied from elsewhere. */
export const DIRECTION_MARKS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** One line of text without what nobody sees: marks, and blanks at its ends or doubled. */
export const tidyLine = (text: string) => text.replace(DIRECTION_MARKS, '').replace(/\s+/g, ' ').trim();
