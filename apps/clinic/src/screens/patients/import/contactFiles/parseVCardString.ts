import { createId } from '#/utils/createId';
import { readVCard, splitVCards } from './readVCards';
import { addressesOf, birthdaysOf, noteOf, phoneNumbersOf, structuredNameOf, textsOf } from './vCardTexts';

/** A contact as another application shared it. */
export type SharedContact = {
  /** Identifies the contact while it is on the screen; never stored. */
  id: string;
  firstName?: string;
  lastName?: string;
  phoneNumbers: readonly string[];
  emails: readonly string[];
  addresses: readonly string[];
  note?: string;
};

/** Some applications share a card as one line, with the line breaks written out. */
const withLineBreaks = (text: string) => (/[\r\n]/.test(text.trim()) ? text : text.replace(/(?:\\r)?\\n|\\r/g, '\n'));

/** Reads the first card of a shared text; null when it holds none. */
export const parseVCardString = (text: string): SharedContact | null => {
  const [cardText] = splitVCards(withLineBreaks(text));
  if (cardText === undefined) return null;
  const card = readVCard(cardText);
  const name = structuredNameOf(card);
  const { dateOfBirth, others } = birthdaysOf(card);
  return {
    id: createId(),
    ...(name.firstName ? name : { firstName: textsOf(card, 'fn')[0] }),
    phoneNumbers: phoneNumbersOf(card),
    emails: textsOf(card, 'email'),
    addresses: addressesOf(card),
    note: noteOf(card, [dateOfBirth ?? '', ...others]),
  };
};
