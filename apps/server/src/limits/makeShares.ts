import { rest } from '../jobs/inSteps.ts';

/** The longest that the work of one key holds up everybody else at once. */
const SHARE_MS = 10;

type Share = { left: number; waiting: (() => void)[] };

/**
 * Shares time fairly among keys that may ask for hundreds of short pieces of work at once. A piece runs at once while
 * its key has time left, and otherwise after everybody else was served.
 *
 *     const refused = await inShareOf(userId, () => uploadTransaction(services, userId, transaction));
 */
export const makeShares = () => {
  const shares = new Map<string, Share>();

  const use = (share: Share, piece: () => void) => {
    const start = performance.now();
    piece();
    share.left -= performance.now() - start;
  };

  const renew = async (key: string, share: Share) => {
    do {
      await rest();
      share.left = SHARE_MS;
      while (share.left > 0 && share.waiting.length > 0) use(share, share.waiting.shift() as () => void);
    } while (share.left < SHARE_MS);
    shares.delete(key);
  };

  return <T>(key: string, work: () => T): Promise<T> =>
    new Promise((resolve, reject) => {
      const piece = () => {
        try {
          resolve(work());
        } catch (error) {
          reject(error);
        }
      };
      const known = shares.get(key);
      if (known && (known.left <= 0 || known.waiting.length > 0)) {
        known.waiting.push(piece);
        return;
      }
      const share = known ?? { left: SHARE_MS, waiting: [] };
      shares.set(key, share);
      use(share, piece);
      if (!known) void renew(key, share);
    });
};
