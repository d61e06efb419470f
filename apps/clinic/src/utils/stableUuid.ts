import { sha256 } from './sha256';

/** Always the same UUID for a text. Two offline devices that add the same thing under it add one row. */
export const stableUuid = async (text: string): Promise<string> => {
  const digits = await sha256(text);
  const variant = ((Number.parseInt(digits.charAt(16), 16) & 3) | 8).toString(16);
  return [
    digits.slice(0, 8),
    digits.slice(8, 12),
    `8${digits.slice(13, 16)}`,
    variant + digits.slice(17, 20),
    digits.slice(20, 32),
  ].join('-');
};
