import { MINUTE_MS } from '@quorvelane/domain/durations';
import { persistedDevice$ } from '../storage/persisted';

/** How long after an invitation was opened the sign-in still leads back to it. */
export const INVITE_VISIT_TTL_MS = 30 * MINUTE_MS;

/** When somebody who was not signed in opened an invitation; 0 for never. */
const visitAfterSignIn$ = persistedDevice$('invites.visitAfterSignIn', 0);
/** The visit that is known to belong to somebody with a clinic. */
let settledVisit = 0;

export const rememberInviteVisit = (now = Date.now()) => visitAfterSignIn$.set(now);

export const forgetInviteVisit = () => {
  settledVisit = 0;
  visitAfterSignIn$.set(0);
};

/** Forgets the visit of somebody without a clinic: they find their invitations in the first steps instead. */
export const settleInviteVisit = (hasClinic: boolean) => {
  const visit = visitAfterSignIn$.peek() ?? 0;
  if (visit === 0 || visit === settledVisit) return;
  if (hasClinic) settledVisit = visit;
  else forgetInviteVisit();
};

/** Whether to lead back to the invitation now: true once at most. */
export const takeInviteVisit = ({ now = Date.now() } = {}) => {
  const visit = visitAfterSignIn$.peek() ?? 0;
  if (visit === 0 || visit !== settledVisit) return false;
  forgetInviteVisit();
  const age = now - visit;
  return age >= 0 && age < INVITE_VISIT_TTL_MS;
};
