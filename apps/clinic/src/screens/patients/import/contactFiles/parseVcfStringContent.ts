import { readBatch } from './readBatch';
import { readVCard, splitVCards } from './readVCards';
import { addressesOf, birthdaysOf, noteOf, phoneNumbersOf, structuredNameOf, textsOf } from './vCardTexts';

const readCard = (text: string) => {
  const card = readVCard(text);
  const [firstName, lastName] = textsOf(card, 'fn');
  const { dateOfBirth, others } = birthdaysOf(card);
  return {
    ...(firstName ? { firstName, lastName } : structuredNameOf(card)),
    tel: phoneNumbersOf(card),
    email: textsOf(card, 'email'),
    adr: addressesOf(card),
    note: noteOf(card, others),
    dateOfBirth,
  };
};

/** Reads every card of a file. A contact needs a name or a number, not both. */
export const parseVcfStringContent = (text: string) =>
  readBatch(splitVCards(text), readCard, ({ firstName, tel }) => Boolean(firstName || tel?.length));
