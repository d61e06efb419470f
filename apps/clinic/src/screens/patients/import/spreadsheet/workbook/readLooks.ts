/*
 * Collects the number formats of a stylesheet and returns one look for each cell style, in file
 * order, because a cell refers to its style by position.
 */
import type { Archive } from './openArchive';
import { attributeReader, readTags } from './readTags';
import { type NumberLook, toNumberLook } from './toCellValue';

const formatIdOf = attributeReader('numFmtId');
const formatCodeOf = attributeReader('formatCode');

/** The styles that cells name by their number. */
export const readLooks = async (archive: Archive, path: string) => {
  const codes = new Map<number, string>();
  const looks: NumberLook[] = [];
  let isOfCells = false;
  await archive.readText(
    path,
    readTags((name, attributes, _, isEnd) => {
      if (name === 'cellXfs') isOfCells = !isEnd;
      if (isEnd) return;
      const id = Number(formatIdOf(attributes) ?? 0);
      if (name === 'numFmt') codes.set(id, formatCodeOf(attributes) ?? '');
      // The code is looked up at once, so numFmts has to precede cellXfs. Other xf lists are
      // skipped, as they would shift the positions.
      if (name === 'xf' && isOfCells) looks.push(toNumberLook(id, codes.get(id)));
    }),
  );
  return looks;
};
