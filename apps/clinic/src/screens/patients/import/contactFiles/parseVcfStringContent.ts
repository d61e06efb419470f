import { readBatch } from './readBatch';
import { readVCard, splitVCards } from './readVCards';
import { addressesOf, noteOf, phoneNumbersOf, structuredNameOf, textsOf } from './vCardTexts';

/** Reads every card of a file. */
export const parseVcfStringContent = (text: string) =>
  readBatch(splitVCards(text), (cardText) => {
    const card = readVCard(cardText);
    const [firstName, lastName] = textsOf(card, 'fn');
    return {
      ...(firstName ? { firstName, lastName } : structuredNameOf(card)),
      tel: phoneNumbersOf(card),
      email: textsOf(card, 'email'),
      adr: addressesOf(card),
      note: noteOf(card),
    };
  });
