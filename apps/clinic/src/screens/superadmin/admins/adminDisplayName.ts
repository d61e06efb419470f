import type { AdminCandidate } from '@quorvelane/superadmin-db/answers';

export const adminDisplayName = ({ firstName, lastName, email, userId }: AdminCandidate): string =>
  [firstName, lastName].filter(Boolean).join(' ').trim() || email || userId;
