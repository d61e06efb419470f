import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { MAX_UPLOAD_BYTES } from '@quorvelane/domain/upload';
import type { Services } from '../services.ts';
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

/** The bytes that each account may upload: in its first two weeks as many at once as later, but then far fewer. */
export const makeUploadPace = ({ accounts }: Pick<Services, 'accounts'>) => {
  const ofAll = makePace('uploaded bytes of one account', AT_ONCE, ANOTHER_BYTE_MS);
  const ofYoung = makePace('uploaded bytes of a new account', AT_ONCE, ANOTHER_BYTE_OF_YOUNG_MS);

  const countsOf = (userId: string, bytes: number) => {
    const account = accounts.findAccount({ id: userId });
    // Whoever has imported too much must wait for hours, but can still work.
    const kind = bytes > IMPORT_BYTES ? 'imports' : 'work';
    return [
      { pace: ofAll, key: userId },
      ...(account && beganLately(account) ? [{ pace: ofYoung, key: `${userId} ${kind}` }] : []),
    ];
  };

  return {
    /** Counts an upload, or gives the seconds to wait. */
    take: (userId: string, bytes: number): number => {
      const counts = countsOf(userId, bytes);
      const wait = Math.max(...counts.map(({ pace, key }) => pace.refusal(key)));
      if (!wait) for (const { pace, key } of counts) pace.count(key, bytes);
      return wait;
    },
    giveBack: (userId: string, bytes: number): void => {
      for (const { pace, key } of countsOf(userId, bytes)) pace.giveBack(key, bytes);
    },
  };
};
