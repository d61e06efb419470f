import { createLogger } from '../../../library/logging/createLogger';
import { KVStorage } from '../../../library/storage/KVStorage';

const logger = createLogger('shareMemory');

export type Shares = { profit: number; expense: number; isSame: boolean };

const storageOf = (userId: string) => new KVStorage(`${userId}.treatment_shares`);
const keys = (doctorId: string) => ({
  profit: `profit_share_${doctorId}`,
  expense: `expense_share_${doctorId}`,
  isSame: `expense_share_same_${doctorId}`,
});

/** The shares that the doctor last had in a new treatment on this device; `unknown` where there was none. */
export const recallShares = async (userId: string, doctorId: string, unknown: number): Promise<Shares> => {
  const storage = storageOf(userId);
  const key = keys(doctorId);
  const [profit, expense, same] = await Promise.all(
    [key.profit, key.expense, key.isSame].map((name) => storage.getItem(name)),
  );
  const isSame = same !== 'false';
  const share = profit ? Number(profit) || 0 : unknown;
  return { profit: share, expense: isSame ? share : Number(expense) || 0, isSame };
};

export const rememberShares = async (userId: string, doctorId: string, shares: Partial<Shares>): Promise<void> => {
  const key = keys(doctorId);
  const storage = storageOf(userId);
  try {
    for (const name of Object.keys(shares) as (keyof Shares)[]) await storage.setItem(key[name], String(shares[name]));
  } catch (error) {
    // The treatment has its shares all the same; only the next one begins without them.
    logger.warn('The shares could not be remembered', error);
  }
};
