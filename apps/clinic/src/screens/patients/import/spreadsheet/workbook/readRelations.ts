/*
 * Reads the list of relations that belongs to a file and returns it by id, with a search by type
 * for files that are needed only once.
 */
import type { Archive } from './openArchive';
import { attributeReader, readTags } from './readTags';

const idOf = attributeReader('Id');
const typeOf = attributeReader('Type');
const targetOf = attributeReader('Target');

type Relation = { type: string; path: string };

/** The files that a file names, by their ids: "xl/workbook.xml" has its list in "xl/_rels/workbook.xml.rels". */
export const readRelations = async (archive: Archive, file: string) => {
  // For an empty name the folder is empty too, which gives "_rels/.rels", the list of the archive
  // itself.
  const folder = file.slice(0, file.lastIndexOf('/') + 1);
  const relations = new Map<string | undefined, Relation>();
  await archive.readText(
    `${folder}_rels/${file.slice(folder.length)}.rels`,
    readTags((name, attributes) => {
      if (name !== 'Relationship') return;
      const type = typeOf(attributes) ?? '';
      const target = targetOf(attributes) ?? '';
      // Beside "xl/book.xml", the target "sheet.xml" becomes "xl/sheet.xml", while "/xl/book.xml"
      // only loses its slash.
      relations.set(idOf(attributes), {
        type: type.slice(type.lastIndexOf('/') + 1),
        path: target.startsWith('/') ? target.slice(1) : folder + target,
      });
    }),
  );
  const findPath = (type: string) => [...relations.values()].find((relation) => relation.type === type)?.path;
  return { relations, findPath };
};
