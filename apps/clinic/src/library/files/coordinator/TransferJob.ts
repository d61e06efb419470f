import { type TransferRecord, Urgency } from '../vocabulary';

/** A transfer in the queue. */
export type TransferJob = Pick<TransferRecord, 'fileId' | 'kind' | 'collection' | 'urgency'> & {
  /** The priority of its collection: the higher runs first. */
  priority: number;
  /** The order in which jobs were queued: the lower runs first. */
  seq: number;
};

const rank = ({ urgency }: TransferJob) => (urgency === Urgency.Immediate ? 0 : 1);

/** Sorts jobs by the order in which they run. */
export const compareJobs = (a: TransferJob, b: TransferJob) =>
  rank(a) - rank(b) || b.priority - a.priority || a.seq - b.seq;
