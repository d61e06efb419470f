import { createId } from '#/utils/createId';
import { inSteps } from '#/utils/inSteps';
import type { ContactBatch, ImportedContact } from '../ImportedContact';

/** Far beyond any address book: a file that was made to exhaust the memory is refused here. */
export const MAX_CONTACTS = 200_000;
const MAX_CONTACT_LENGTH = 200_000;

/** Reads the contacts one by one without blocking the screen, and separates those from which no patient can be made. */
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
