import { SpreadsheetError } from './SpreadsheetError';

/** In characters: what a phone can still hold. */
const MAX_LENGTH = 100_000_000;
/** What a value takes besides its text. */
const VALUE_LENGTH = 20;

export type Measure = (text: string) => void;

/** Adds up what is kept of a file, and ends the reading of one that would fill the memory. */
export const createMeter = (): Measure => {
  let length = 0;
  return (text) => {
    length += text.length + VALUE_LENGTH;
    if (length > MAX_LENGTH)
      throw new SpreadsheetError('في الملف بيانات أكثر ممّا يمكن استيراده دفعة واحدة. قسّمه إلى ملفات أصغر.');
  };
};
