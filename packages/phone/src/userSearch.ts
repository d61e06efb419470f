import { dropDirectionMarks, toWesternDigits } from '@quorvelane/domain/arabic';
import { z } from 'zod';
import { normalizePhoneToE164 } from './phoneNumbers.ts';

/** What an operator looks for: an address and a number are searched whole, and only some may search by name. */
export type UserSearchClassification =
  | { kind: 'unusable' }
  | { kind: 'email'; email: string }
  /** The international number without its "+". */
  | { kind: 'phone'; digits: string }
  | { kind: 'name'; text: string };

export const USER_SEARCH_MIN_NAME_LENGTH = 3;

const emailSchema = z.email();
const PHONE_LIKE = /^\+?[0-9\s()./-]*[0-9][0-9\s()./-]*$/;

/** The one rule for a typed term, on screens and on the server. */
export const classifyUserSearchTerm = (term: string): UserSearchClassification => {
  const text = term.trim();
  if (!text) return { kind: 'unusable' };
  if (emailSchema.safeParse(text).success) return { kind: 'email', email: text.toLowerCase() };
  if (PHONE_LIKE.test(text)) {
    try {
      return { kind: 'phone', digits: normalizePhoneToE164(text).slice(1) };
    } catch {
      // Digits that are no number may still stand in a name.
    }
  }
  return { kind: 'name', text };
};

export const isUsableUserSearchTerm = (term: string): boolean => classifyUserSearchTerm(term).kind !== 'unusable';

/**
 * What to search for when somebody typed or pasted this. Our own pages write numbers in Arabic digits, between
 * invisible direction marks.
 *
 *     toSearchTerm('\u200e٠٩٤٤ ١٢٣ ٤٥٦\u200e') // '0944 123 456'
 */
export const toSearchTerm = (typed: string): string => {
  const plain = toWesternDigits(dropDirectionMarks(typed)).trim();
  const { kind } = classifyUserSearchTerm(plain);
  return kind === 'email' || kind === 'phone' ? plain : typed.trim();
};
