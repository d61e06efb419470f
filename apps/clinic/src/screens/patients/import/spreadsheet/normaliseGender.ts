/*
 * Turns a cell's text into "m" or "f"; an unknown word such as "ولد" gives undefined.
 */
import { foldText } from '@quorvelane/domain/arabic';

/**
 * Keys must be spelled as `foldText` leaves them, or no cell will match.
 */
const GENDERS: Readonly<Record<string, 'm' | 'f'>> = {
  f: 'f',
  female: 'f',
  [foldText('أنثى')]: 'f',
  m: 'm',
  male: 'm',
  ذكر: 'm',
};

export const normaliseGender = (text: string): 'm' | 'f' | undefined => GENDERS[foldText(text.trim())];
