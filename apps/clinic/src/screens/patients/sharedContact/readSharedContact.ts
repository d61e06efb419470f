import type { SharedItem } from '#/device/sharedItems';
import { parseVCardString, type SharedContact } from '../import/contactFiles/parseVCardString';

const VCARD_TYPES = ['text/vcard', 'text/x-vcard'];
/** A card with more phone numbers and addresses is refused: it is nobody's, and would freeze the screen. */
const MAX_ENTRIES = 100;

const looksLikeVCardText = (text: string) => /^BEGIN:VCARD/i.test(text);

const payloadToVCardText = async ({ value, mimeTypes, fileName, readContent }: SharedItem) => {
  const text = value.trim();
  if (looksLikeVCardText(text)) return text;
  const isVCard = mimeTypes.some((type) => type && VCARD_TYPES.includes(type)) || /\.vcf$/i.test(fileName ?? '');
  return isVCard ? readContent?.() : undefined;
};

const isUsable = ({ firstName, phoneNumbers, emails, addresses, note }: SharedContact) => {
  const entries = phoneNumbers.length + emails.length + addresses.length;
  return (entries > 0 || Boolean(firstName || note)) && entries <= MAX_ENTRIES;
};

/** The first contact among what was shared, if there is one. */
export const readSharedContact = async (items: readonly SharedItem[]): Promise<SharedContact | null> => {
  for (const item of items) {
    const text = await payloadToVCardText(item);
    const contact = text ? parseVCardString(text) : null;
    if (contact && isUsable(contact)) return contact;
  }
  return null;
};
