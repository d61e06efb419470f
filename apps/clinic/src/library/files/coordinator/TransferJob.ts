import { type TransferRecord, Urgency } from '../vocabulary';

/** A transfer that waits for its turn. */
export type TransferJob = Pick<TransferRecord, 'fileId' | 'kind' | 'collection' | 'urgency'> & {
  /** Its collection's. The higher runs first. */
  priority: number;
  /** The earlier runs first. */
  seq: number;
};

const rank = ({ urgency }: TransferJob) => (urgency === Urgency.Immediate ? 0 : 1);

/** Negative: `a` runs first. */
export const compareJobs = (a: TransferJob, b: TransferJob) =>
  rank(a) - rank(b) || b.priority - a.priority || a.seq - b.seq;
