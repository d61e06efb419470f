/*
 * Reads the strings that a workbook shares among its cells, in file order, since a cell of type
 * "s" holds just an index into them.
 */
import type { Measure } from './createMeter';
import { createTextFilter } from './createTextFilter';
import type { Archive } from './openArchive';
import { readTags } from './readTags';
import { decodeText } from './toCellValue';

/** The texts that cells name by their number. */
export const readTexts = async (archive: Archive, path: string, measure: Measure) => {
  const texts: string[] = [];
  const isText = createTextFilter();
  await archive.readText(
    path,
    readTags((name, _, text, isEnd) => {
      // An entry without text still takes its place, or later indexes would shift.
      if (name === 'si' && !isEnd) texts.push('');
      if (!isText(name, isEnd)) return;
      measure(text);
      texts[texts.length - 1] += decodeText(text);
    }),
  );
  return texts;
};
