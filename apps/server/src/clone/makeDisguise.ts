import { hash } from 'node:crypto';
import { toWesternDigits } from '@quorvelane/domain/arabic';
import { roundToCents } from '@quorvelane/domain/currencies';
import { FAMILIES, MEN, WOMEN } from './names.ts';

const CHANGED_DIGITS = 6;
/** File numbers with more digits than this get random ones, and don't keep their order. */
const COUNTED_DIGITS = 9;

/**
 * Disguises values by the copy's secret alone. The same value always gets the same disguise, without a table of them,
 * and people who know the clinic can't find out who is who.
 */
export const makeDisguise = (secret: string) => {
  const digest = (text: string) => hash('sha1', `${secret} ${text}`, 'hex');
  const numberOf = (text: string) => Number.parseInt(digest(text).slice(0, 12), 16);
  const pick = <T>(items: readonly T[], text: string) => items[numberOf(text) % items.length] as T;

  // All ids of a copy have the same beginning, so that its rows lie together on disk, and are written faster.
  const beginning = digest('ids').slice(0, 8);
  /**
   * Multiplies all amounts. It is a whole number, so that nothing is rounded: sums still add up in the copy, and
   * patients who owe nothing still owe nothing.
   */
  const factor = 2 + (numberOf('factor') % 4);
  /** Added to file numbers. With a round number, the original ones could be read from their last digits. */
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
    /** Another day of the same year. */
    birthday: (date: string, personId: string): string => {
      const twoDigits = (text: string, most: number) => String(1 + (numberOf(text) % most)).padStart(2, '0');
      return `${date.slice(0, 4)}-${twoDigits(`month ${personId}`, 12)}-${twoDigits(`day ${personId}`, 28)}`;
    },
    fileNumber: (value: string): string => {
      const digits = toWesternDigits(value).trim();
      const isCounted = /^\d+$/.test(digits) && digits.length <= COUNTED_DIGITS;
      return String(isCounted ? firstFileNumber + Number(digits) : numberOf(value) % 10 ** COUNTED_DIGITS);
    },
    /** Keeps the first digits, which show the country and the kind of number. */
    phone,
    amount: (value: number): number => roundToCents(value * factor),
    pick,
    clinicName: (id: string): string =>
      `عيادة ${(10 + (numberOf(`clinic ${id}`) % 990)).toLocaleString('ar-SY')} (نسخة)`,
  };
};

export type Disguise = ReturnType<typeof makeDisguise>;
