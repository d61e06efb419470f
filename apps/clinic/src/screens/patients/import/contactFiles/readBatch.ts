import { createId } from '../../../../utils/createId';
import { inSteps } from '../../../../utils/inSteps';
import type { ContactBatch, ImportedContact } from '../ImportedContact';

/** Far beyond any address book: a file that is made to fill the memory ends here. */
export const MAX_CONTACTS = 200_000;
const MAX_CONTACT_LENGTH = 200_000;

/** Reads one contact after the other while the screen stays usable, and sets those apart that no patient can be made of. */
export const readBatch = async <Source>(
  sources: readonly Source[],
  read: (source: Source) => ImportedContact['data'],
  isUsable: (data: ImportedContact['data']) => boolean,
): Promise<ContactBatch> => {
  if (sources.length > MAX_CONTACTS) throw new Error('Too many contacts');
  const contacts: ImportedContact[] = [];
  const invalidContacts: ImportedContact[] = [];
  await inSteps(sources, (source) => {
    const data = read(source);
    if (Object.values(data).flat().join('').length > MAX_CONTACT_LENGTH) throw new Error('A contact is too long');
    (isUsable(data) ? contacts : invalidContacts).push({ id: createId(), data });
  });
  return { contacts, invalidContacts };
};
