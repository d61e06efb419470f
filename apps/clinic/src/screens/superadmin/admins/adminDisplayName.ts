/*
 * Picks the first non-empty of name, email and id, in that order.
 */
import type { AdminCandidate } from '@quorvelane/superadmin-db/answers';
import { userName } from '../users/userName';

export const adminDisplayName = (admin: AdminCandidate): string => userName(admin) || admin.email || admin.userId;
