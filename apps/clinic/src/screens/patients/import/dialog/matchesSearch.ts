import { foldText, foldWords, holdsWords } from '@quorvelane/domain/arabic';
import type { ImportedContact } from '../ImportedContact';
import { getContactName } from './getContactName';

type Searched = { text: string; phones: string };

/** Memoises the folded texts: folding thousands of them takes longer than searching them. */
const known = new WeakMap<ImportedContact, Searched>();

const digitsOf = (text: string) => text.replace(/\D/g, '');

const searchedOf = (contact: ImportedContact): Searched => {
  const { tel = [], email = [], adr = [], orgLocalId = '' } = contact.data;
  const text = foldText([getContactName(contact), tel.join(' '), email.join(' '), adr.join(' '), orgLocalId].join(' '));
  return { text, phones: tel.map((phone) => digitsOf(foldText(phone))).join(' ') };
};

const PHONE_NUMBER = /^[\d\s+()-]+$/;

/** Whether a search finds a contact, whatever the spelling of either. */
export const matchesSearch = (contact: ImportedContact, term: string): boolean => {
  const typed = foldText(term).trim();
  if (!typed) return true;
  const searched = known.get(contact) ?? searchedOf(contact);
  known.set(contact, searched);
  if (holdsWords(searched.text, foldWords(term.trim()))) return true;
  if (!PHONE_NUMBER.test(typed)) return false;
  // A number is typed as it is dialled, but may be stored with its calling code or with blanks.
  const digits = digitsOf(typed).replace(/^0+/, '');
  return digits !== '' && searched.phones.includes(digits);
};
