/*
 * Carries out the choices made on the invitation rows and returns new results, the choices that
 * remain, and whether anything failed. Requests run strictly one by one, because each acceptance
 * can make a later one needless. The return value can be passed in again for another try: answered
 * rows are then skipped and failed ones repeated if their choice is still there.
 */
import { formatInviteCode } from '#/records/team/formatInviteCode';
import {
  acceptedRows,
  alreadyJoinedVia,
  type InviteIntentions,
  type InviteResult,
  type InviteRow,
  type InviteRowResult,
  isAnswered,
  nameForJoinedCode,
  rejectedMatches,
  settleSameClinicRows,
} from './inviteRows';
import { isFinalFailure, type JoinOutcome, joinFailureMessage } from './joinOutcome';

/**
 * Each call has to resolve with a failed outcome instead of rejecting: a rejection would end the
 * run before any result is returned.
 */
export type JoinCalls = {
  acceptInvite: (inviteId: string, organizationId: string) => Promise<JoinOutcome>;
  redeemCode: (code: string) => Promise<JoinOutcome>;
  rejectByInviteId: (inviteId: string) => Promise<JoinOutcome>;
};

type Choices = { rows: readonly InviteRow[]; intentions: InviteIntentions; results: InviteRowResult };

const nameOf = (rows: readonly InviteRow[], row: InviteRow, organizationId: string, serverName?: string | null) =>
  row.kind === 'matched'
    ? row.organizationName
    : nameForJoinedCode(rows, { organizationId, label: formatInviteCode(row.id), serverName });

/**
 * Sends what the user chose, one request after the other: first rejections, then invitations, then typed codes. Choices
 * that can't succeed any more are reset, so that the next try leaves them out.
 */
export const answerInvites = async ({ rows, intentions, results }: Choices, calls: JoinCalls, locale: string) => {
  // Both maps are copied, so the caller's own stay unchanged during the run.
  const answered = new Map(results);
  const remaining = new Map(intentions);
  let hasFailures = false;

  // Besides converting the outcome, it notes a failure in hasFailures and may remove the choice
  // from remaining.
  const toResult = (row: InviteRow, outcome: JoinOutcome): InviteResult => {
    if (outcome.status === 'declined') return outcome;
    if (outcome.status === 'joined') {
      const { organizationId, organizationName } = outcome;
      return { status: 'joined', organizationId, name: nameOf(rows, row, organizationId, organizationName) };
    }
    hasFailures = true;
    if (isFinalFailure(outcome)) remaining.delete(row.id);
    return { status: 'failed', message: joinFailureMessage(outcome, locale) };
  };

  for (const row of rejectedMatches(rows, intentions)) {
    if (!isAnswered(answered.get(row.id))) answered.set(row.id, toResult(row, await calls.rejectByInviteId(row.id)));
  }
  const accepted = acceptedRows(rows, intentions);
  const inOrder = [
    ...accepted.filter(({ kind }) => kind === 'matched'),
    ...accepted.filter(({ kind }) => kind === 'code'),
  ];
  for (const row of inOrder) {
    if (isAnswered(answered.get(row.id))) continue;
    // Looked up anew for each row, so a clinic joined a moment ago counts. Only matched rows can
    // be superseded; a code names no clinic beforehand and is always redeemed.
    const superseded = alreadyJoinedVia(row, answered);
    // Wrapped in a function so that no request starts for a superseded row.
    const join = () =>
      row.kind === 'matched' ? calls.acceptInvite(row.id, row.organizationId) : calls.redeemCode(row.id);
    answered.set(row.id, superseded ?? toResult(row, await join()));
  }
  return { results: settleSameClinicRows(rows, answered), intentions: remaining as InviteIntentions, hasFailures };
};
