const KNOWN_AFTER_MS = 5000;

/** Stands in for what WhatsApp knows of a number. */
export const hasWhatsApp = (phone: string): boolean => !phone.endsWith('0');

/** What the services say of a message after some seconds: whether it has reached the phone. */
export const deliveryOf = (phone: string, sentAt: Date) => ({
  delivery_status: phone.endsWith('9') ? ('failed' as const) : ('delivered' as const),
  delivery_known_at: new Date(sentAt.getTime() + KNOWN_AFTER_MS).toISOString(),
});
