/*
 * Trims and deduplicates phone numbers, with the first place of each kept, and picks those that
 * support WhatsApp.
 */
import { phoneNumberSupportsWhatsapp } from '#/library/whatsapp/whatsAppChat';

/** The numbers without blanks and duplicates. */
export const distinctNumbers = (numbers: readonly string[]) => [
  ...new Set(numbers.map((number) => number.trim()).filter(Boolean)),
];

export const withWhatsApp = (numbers: readonly string[]) => numbers.filter((n) => phoneNumberSupportsWhatsapp(n));
