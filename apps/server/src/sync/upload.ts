import { createHash, randomUUID } from 'node:crypto';
import { makeKeyedMutex } from '@quorvelane/domain/makeMutex';
import { RefusalCode, type RefusedChange, type UploadChange, type UploadTransaction } from '@quorvelane/domain/upload';
import { auditLog } from '../audit/auditLog.ts';
import { inSteps, rest } from '../jobs/inSteps.ts';
import { makeShares } from '../limits/makeShares.ts';
import { makeReader } from '../rights/makeReader.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { findRefusal } from './upload/applyTransaction.ts';
import { clinicsToWaitFor } from './upload/clinicsToWaitFor.ts';
import { describeRefusal } from './upload/describeRefusal.ts';
import { inParts } from './upload/inParts.ts';
import { judgeTransaction, refuse, type Verdict } from './upload/judgeTransaction.ts';
import { Refusal } from './upload/Refusal.ts';
import { uploadQueues } from './upload/uploadQueues.ts';
import { waitingUploadsOf } from './upload/waitingUploads.ts';

type Options = {
  /** Changes with the same id are one entry in the clinic's history. */
  batchId?: string;
  /** A refusal that was found before: nothing is applied. */
  verdict?: Verdict;
};

/** The changes that have not arrived before. A device that does not name its database can't be told from another. */
const freshIn = ({ store }: Services, userId: string, { client_db_id: clientDbId, changes }: UploadTransaction) => {
  if (clientDbId === undefined) return changes;
  const queue = uploadQueues(store)(userId, clientDbId);
  return changes.filter((change) => !queue.has(change));
};

/**
 * Applies the changes that a device uploads. A transaction is applied as a whole or refused as a whole. A refusal is
 * part of the answer, so the device's queue goes on. Only what is worth a retry is thrown.
 *
 * Three things are left out alone while the rest is applied: half of a pair that no longer fits (`appointmentPairs`), a
 * treatment's price in another currency than has been paid meanwhile (`findPaidPrice`), and another treatment for an
 * appointment or a payment whose own the sender can't read (`findUnreadTreatment`).
 *
 * A transaction for a banned clinic is put aside whole (`waitingUploads`): the ban may be a mistake, and the clinic's
 * work of a morning would be lost with it. An error instead would also hold up the person's other clinics.
 */
export const uploadTransaction = (
  services: Services,
  userId: string,
  transaction: UploadTransaction,
  { batchId, verdict }: Options = {},
): RefusedChange[] =>
  services.store.transaction(() => {
    const queue = uploadQueues(services.store)(userId, transaction.client_db_id ?? '');
    const fresh = { ...transaction, changes: freshIn(services, userId, transaction) };
    const isFresh = new Set(fresh.changes);
    const answered = transaction.changes.flatMap((change) =>
      isFresh.has(change) ? [] : (queue.refusalOf(change) ?? []),
    );
    const judge = () =>
      verdict ? refuse(services, userId, fresh, verdict) : judgeTransaction(services, userId, fresh, batchId);

    const clinics = clinicsToWaitFor(services, userId, fresh);
    if (clinics.length > 0) waitingUploadsOf(services.store).add(userId, fresh, clinics);
    const refused = clinics.length > 0 ? [] : judge();
    for (const change of fresh.changes) queue.add(change);
    return [...answered, ...refused.map(({ refusal }) => refusal)];
  });

/** Each may have some megabytes. */
const HASHED_AT_ONCE = 10;

/**
 * The same when a device sends a transaction again: if an import was cut off, the rest joins its entry in the history.
 * It follows from all that is sent, so that nobody can hide other changes in an earlier entry.
 */
const batchIdOf = async (
  userId: string,
  { client_db_id: clientDbId = randomUUID(), changes }: UploadTransaction,
  signal: AbortSignal,
): Promise<string> => {
  const hash = createHash('sha256');
  for (const [index, change] of changes.entries()) {
    hash.update(JSON.stringify(change));
    if (index % HASHED_AT_ONCE === 0) await rest(signal);
  }
  return stableId(userId, clientDbId, hash.digest('hex'));
};

/**
 * Why all of an import was refused, if it was cut off while that was noted: the rest alone might pass, and half of the
 * patients would be there. `first`: its first part, which was noted first.
 */
const earlierVerdict = (
  { store }: Services,
  userId: string,
  clientDbId: string | undefined,
  first: readonly UploadChange[] = [],
): Verdict | undefined => {
  if (clientDbId === undefined) return undefined;
  const queue = uploadQueues(store)(userId, clientDbId);
  const refusals = first.map(queue.refusalOf);
  return refusals.every((one) => one && one.code !== RefusalCode.Replaced) ? refusals[0] : undefined;
};

/** Somebody who sends hundreds of uploads at once holds up only their own. */
export const inShareOf = makeShares();
export const inTurnOf = makeKeyedMutex();

const TOO_LARGE = 'ما حُفظ دفعةً واحدة أكبر مما يتسع له الخادم. يجب تقسيمه إلى دفعات أصغر.';

/**
 * `uploadTransaction` for a transaction of any size. A large one is applied in parts, so that everybody else is served
 * in between, and all of it is judged before the first part is written. If the server ends between two parts, the
 * device sends all of it again, and what has arrived is recognised. Payments are never divided, and refused if
 * they are too large for that.
 *
 * `isTooMuch`: the transaction is refused, unless it has arrived before, or a part of it. Nothing is noted of that: it would
 * take room on the disk, too.
 */
export const uploadInSteps = async (
  services: Services,
  userId: string,
  transaction: UploadTransaction,
  signal: AbortSignal,
  { isTooMuch = false } = {},
): Promise<RefusedChange[]> => {
  const { store, rows } = services;
  const divided = await inParts(transaction, signal);
  const hasArrived = async () =>
    divided
      ? auditLog(store).has(await batchIdOf(userId, transaction, signal))
      : freshIn(services, userId, transaction).length === 0;
  if (isTooMuch && !(await hasArrived())) {
    const reason = { code: RefusalCode.BadValue, message: TOO_LARGE };
    return transaction.changes.map(({ client_change_id, table_name, row_id }) => ({
      client_change_id,
      table_name,
      row_id,
      ...reason,
    }));
  }
  if (!divided) return inShareOf(userId, () => uploadTransaction(services, userId, transaction));
  const { parts, shared, tooLarge } = divided;
  const inTurn = (step: () => Promise<void>) => inTurnOf(userId, step);

  let refusal = tooLarge && new Refusal(RefusalCode.BadValue, TOO_LARGE, tooLarge);
  const tryOut = (part: UploadChange[]) => {
    if (refusal) return;
    const changes = part === shared ? part : [...shared, ...part];
    const fresh = { ...transaction, changes: freshIn(services, userId, { ...transaction, changes }) };
    if (clinicsToWaitFor(services, userId, fresh).length === 0) refusal = findRefusal(services, userId, fresh);
  };
  const earlier = earlierVerdict(services, userId, transaction.client_db_id, parts[0]);
  if (!earlier) await inSteps(store, signal, parts, tryOut, inTurn);
  const verdict =
    earlier ??
    (refusal && {
      code: refusal.code,
      message: describeRefusal(rows, makeReader(services, userId), refusal, transaction.changes),
    });

  const refused: RefusedChange[] = [];
  const batchId = verdict ? undefined : await batchIdOf(userId, transaction, signal);
  const take = (changes: UploadChange[]) => {
    for (const one of uploadTransaction(services, userId, { ...transaction, changes }, { batchId, verdict })) {
      refused.push(one);
    }
  };
  await inSteps(store, signal, parts.slice(0, -1), take, inTurn);
  // The device forgets what is confirmed, but long work doesn't wait for the disk. So the last part is short work of
  // its own, whose commit waits until the disk has all parts.
  await inSteps(store, signal, parts.slice(-1), take, inTurn);
  return refused;
};
