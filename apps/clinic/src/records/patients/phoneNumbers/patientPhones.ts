import { phoneNumberSupportsWhatsapp } from '#/library/whatsapp/whatsAppChat';

/** The numbers that a patient really has: without blanks, and each once. */
export const distinctNumbers = (numbers: readonly string[]) => [
  ...new Set(numbers.map((number) => number.trim()).filter(Boolean)),
];

export const withWhatsApp = (numbers: readonly string[]) => numbers.filter((n) => phoneNumberSupportsWhatsapp(n));
