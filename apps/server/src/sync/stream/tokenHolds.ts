import { isBanned } from '../../operators/isBanned.ts';
import type { Services } from '../../services.ts';
import type { StreamToken } from './streamTokens.ts';

/** Whether a genuine token still opens a stream; a device that is refused asks for a new one. */
export const tokenHolds = ({ accounts, rows }: Services, token: StreamToken): boolean =>
  token.isForBanned ? isBanned(rows, token.userId) : accounts.isSessionOpen(token.sessionId);
