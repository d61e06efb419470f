import { createId } from '../../../../utils/createId';
import { inSteps } from '../../../../utils/inSteps';
import type { ContactBatch, ImportedContact } from '../ImportedContact';

/** Reads one contact after the other while the screen stays usable, and sets those apart that no patient can be made of. */
export const readBatch = async <Source>(
  sources: readonly Source[],
  read: (source: Source) => ImportedContact['data'],
): Promise<ContactBatch> => {
  const contacts: ImportedContact[] = [];
  const invalidContacts: ImportedContact[] = [];
  await inSteps(sources, (source) => {
    const data = read(source);
    (data.firstName && data.tel?.length ? contacts : invalidContacts).push({ id: createId(), data });
  });
  return { contacts, invalidContacts };
};
