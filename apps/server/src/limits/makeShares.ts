import { rest } from '../jobs/inSteps.ts';

/** What everybody else may have to wait for the work of one key, until they are served again. */
const SHARE_MS = 10;

type Share = { left: number; waiting: (() => void)[] };

/**
 * For short pieces of work of which one key may ask for hundreds at once: they run at once while the key has time left,
 * and else when everybody else was served. Nobody rests before their answer.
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
