import { isolateLtr } from '@quorvelane/domain/arabic';

/** Keeps the code's characters in order within an Arabic sentence. */
export const formatInviteCode = (code: string) => isolateLtr(code);
