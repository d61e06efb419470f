import { toWesternDigits } from '@quorvelane/domain/arabic';

/** The digits of a typed one-time code, in whichever digits and groups it was typed. */
export const normalizeCodeInput = (text: string) => toWesternDigits(text).replace(/[^0-9]/g, '');
