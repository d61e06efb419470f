import { dropDirectionMarks } from '@quorvelane/domain/arabic';

/** One line of text without what nobody sees: marks, and blanks at its ends or doubled. */
export const tidyLine = (text: string) => dropDirectionMarks(text).replace(/\s+/g, ' ').trim();
