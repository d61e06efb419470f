import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { MAX_UPLOAD_BYTES } from '@quorvelane/domain/upload';
import type { Services } from '../services.ts';
import { isForInvited } from '../signUps/invitedOnly.ts';
import { beganLately } from './beganLately.ts';
import { makePace } from './makePace.ts';

/** Several imports of all that a large clinic has. One more upload may go beyond, which the next ones wait for. */
const AT_ONCE = 2 * MAX_UPLOAD_BYTES;
/** Reading them takes time. */
const ANOTHER_BYTE_MS = (10 * MINUTE_MS) / (3 * MAX_UPLOAD_BYTES);
/** What is stored takes three times as much of the disk, and anybody can open an account. */
const ANOTHER_BYTE_OF_YOUNG_MS = DAY_MS / MAX_UPLOAD_BYTES;
/** More than people save by hand. */
const IMPORT_BYTES = 1024 * 1024;

/**
 * The bytes that each account may upload: in its first two weeks as many at once as later, but then far fewer, unless only
 * invited people open accounts.
 */
export const makeUploadPace = (services: Pick<Services, 'accounts' | 'rows' | 'publicly'>) => {
  const ofAll = makePace('uploaded bytes of one account', AT_ONCE, ANOTHER_BYTE_MS);
  const ofYoung = makePace('uploaded bytes of a new account', AT_ONCE, ANOTHER_BYTE_OF_YOUNG_MS);

  const mayBeAnybodys = (userId: string): boolean => {
    const account = services.accounts.findAccount({ id: userId });
    return account !== undefined && beganLately(account) && !isForInvited(services);
  };

  /**
   * Counts an upload, or gives the seconds to wait. `isTooMuch`: an import that would have to wait for hours. It is to be
   * refused for good, since all that its device saves later waits behind it.
   */
  return (userId: string, bytes: number) => {
    const isImport = bytes > IMPORT_BYTES;
    // Whoever has imported too much can still work.
    const young = mayBeAnybodys(userId) ? [{ pace: ofYoung, key: `${userId} ${isImport ? 'imports' : 'work'}` }] : [];
    const isTooMuch = isImport && young.some(({ pace, key }) => pace.refusal(key) > 0);
    const counts = [{ pace: ofAll, key: userId }, ...(isTooMuch ? [] : young)];
    const retryAfterSeconds = Math.max(...counts.map(({ pace, key }) => pace.refusal(key)));
    if (!retryAfterSeconds) for (const { pace, key } of counts) pace.count(key, bytes);
    const giveBack = () => {
      for (const { pace, key } of counts) pace.giveBack(key, bytes);
    };
    return { retryAfterSeconds, isTooMuch, giveBack };
  };
};
