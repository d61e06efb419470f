import { isolateLtr } from '@quorvelane/domain/arabic';

/** Within an Arabic sentence. */
export const formatInviteCode = (code: string) => isolateLtr(code);
