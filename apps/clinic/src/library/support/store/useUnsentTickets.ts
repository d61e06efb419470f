import type { SupportMessage } from '../rows/supportRows';

/** The last message that was not sent, by conversation; under '' the one that was to begin a new one. */
export const useUnsentTickets = (): ReadonlyMap<string, SupportMessage> => new Map();
