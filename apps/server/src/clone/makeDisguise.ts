import { hash } from 'node:crypto';
import { toWesternDigits } from '@quorvelane/domain/arabic';
import { roundToCents } from '@quorvelane/domain/currencies';
import { FAMILIES, MEN, WOMEN } from './names.ts';

const CHANGED_DIGITS = 6;
/** Longer file numbers are not counted up, so they need not keep their order. */
const COUNTED_DIGITS = 9;

/**
 * Disguises the same value always in the same way, by the copy's secret alone: nothing has to be remembered, and
 * whoever knows the clinic can't work out who is who.
 */
export const makeDisguise = (secret: string) => {
  const digest = (text: string) => hash('sha1', `${secret} ${text}`, 'hex');
  const numberOf = (text: string) => Number.parseInt(digest(text).slice(0, 12), 16);
  const pick = <T>(items: readonly T[], text: string) => items[numberOf(text) % items.length] as T;

  // All ids of a copy begin alike. So its rows lie together in each table and index, and writing them touches few pages.
  const beginning = digest('ids').slice(0, 8);
  /**
   * Multiplies all amounts. It is whole, so that no cent is rounded: whatever adds up in the clinic does so in the
   * copy, and who owes nothing there owes nothing here.
   */
  const factor = 2 + (numberOf('factor') % 4);
  /** Not a round number, or people would read the clinic's own one at the end of each. */
  const firstFileNumber = 20_003 + 10 * (numberOf('file numbers') % 7_000);

  const phone = (value: string): string => {
    const digits = toWesternDigits(value).replace(/\D/g, '');
    const made = String(numberOf(digits) % 10 ** CHANGED_DIGITS).padStart(CHANGED_DIGITS, '0');
    return `${value.startsWith('+') ? '+' : ''}${digits.slice(0, -CHANGED_DIGITS)}${made}`;
  };

  return {
    id: (id: string): string => {
      const rest = digest(id);
      return `${beginning}-${rest.slice(0, 4)}-8${rest.slice(4, 7)}-8${rest.slice(7, 10)}-${rest.slice(10, 22)}`;
    },
    firstName: (personId: string, gender: unknown): string =>
      pick(gender === 'f' ? WOMEN : MEN, `first name ${personId}`),
    lastName: (personId: string): string => pick(FAMILIES, `last name ${personId}`),
    /** In the same year. */
    birthday: (date: string, personId: string): string => {
      const twoDigits = (text: string, most: number) => String(1 + (numberOf(text) % most)).padStart(2, '0');
      return `${date.slice(0, 4)}-${twoDigits(`month ${personId}`, 12)}-${twoDigits(`day ${personId}`, 28)}`;
    },
    fileNumber: (value: string): string => {
      const digits = toWesternDigits(value).trim();
      const isCounted = /^\d+$/.test(digits) && digits.length <= COUNTED_DIGITS;
      return String(isCounted ? firstFileNumber + Number(digits) : numberOf(value) % 10 ** COUNTED_DIGITS);
    },
    /** Keeps the beginning, which tells the country and the kind of number. */
    phone,
    amount: (value: number): number => roundToCents(value * factor),
    pick,
    clinicName: (id: string): string =>
      `عيادة ${(10 + (numberOf(`clinic ${id}`) % 990)).toLocaleString('ar-SY')} (نسخة)`,
  };
};

export type Disguise = ReturnType<typeof makeDisguise>;
