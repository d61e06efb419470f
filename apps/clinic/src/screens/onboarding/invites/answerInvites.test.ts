/*
 * Covers the path of an answer from the choice to the stored result: choosing and grouping rows,
 * sending the choices in order, repeating a run, and sorting errors into reasons. The requests are
 * faked by makeCalls, which logs the ids in the order they were sent. Several tests feed the
 * result of one run into a second, because what is not sent again matters as much as what is.
 */
import { expect, it } from 'vitest';
import { answerInvites, type JoinCalls } from './answerInvites';
import {
  chooseIntention,
  groupRowsByClinic,
  type InviteIntentions,
  type InviteRow,
  joinedClinics,
  type MatchedRow,
} from './inviteRows';
import { classify, classifyContactFailure, contactAcceptResult, type JoinOutcome } from './joinOutcome';

/**
 * The clinic's name is built from its id, so an expected name such as the one for noor can be
 * traced to its row.
 */
const invited = (id: string, organizationId: string): MatchedRow => ({
  kind: 'matched',
  id,
  organizationId,
  organizationName: `عيادة ${organizationId}`,
  roles: [],
});
/**
 * The order is mixed on purpose of the checks below: the code stands first and the two invitations
 * of noor are split by yasmin, so grouping and sending both have to reorder.
 */
const rows: InviteRow[] = [
  { kind: 'code', id: '12345678' },
  invited('noor-1', 'noor'),
  invited('yasmin', 'yasmin'),
  invited('noor-2', 'noor'),
];
const nothing: InviteIntentions = new Map();

/**
 * Every call succeeds unless outcomes holds another result under the row's id. The id is logged
 * before the promise resolves, so failed calls are counted too.
 */
const makeCalls = (outcomes: Record<string, JoinOutcome> = {}) => {
  const sent: string[] = [];
  const answer = (id: string, usual: JoinOutcome) => {
    sent.push(id);
    return Promise.resolve(outcomes[id] ?? usual);
  };
  const calls: JoinCalls = {
    acceptInvite: (id, organizationId) => answer(id, { status: 'joined', organizationId }),
    // The blank server name is trimmed to nothing, so the name has to come from an invitation of
    // the same clinic.
    redeemCode: (code) => answer(code, { status: 'joined', organizationId: 'noor', organizationName: ' ' }),
    rejectByInviteId: (id) => answer(id, { status: 'declined' }),
  };
  return { sent, calls };
};

it('accepts one invitation of a clinic at most, and withdraws a choice that is made again', () => {
  let intentions = chooseIntention(rows, nothing, 'noor-1', 'accept');
  intentions = chooseIntention(rows, intentions, 'yasmin', 'accept');
  intentions = chooseIntention(rows, intentions, 'noor-2', 'accept');
  // Accepting noor-2 dropped noor-1 but left yasmin, which belongs to another clinic.
  expect([...intentions.keys()]).toEqual(['yasmin', 'noor-2']);
  expect(chooseIntention(rows, intentions, 'yasmin', 'accept').has('yasmin')).toBe(false);
});

it('shows the invitations of a clinic together, typed codes last', () => {
  expect(groupRowsByClinic(rows).map(({ row, groupSize, firstOfGroup }) => [row.id, groupSize, firstOfGroup])).toEqual([
    ['noor-1', 2, true],
    ['noor-2', 2, false],
    ['yasmin', 1, true],
    ['12345678', 1, true],
  ]);
});

it('sends rejections first and codes last, and reports each clinic once by its name', async () => {
  const { sent, calls } = makeCalls();
  const intentions: InviteIntentions = new Map([
    ['12345678', 'accept'],
    ['noor-1', 'accept'],
    ['yasmin', 'reject'],
  ]);
  const run = await answerInvites({ rows, intentions, results: new Map() }, calls, 'ar-SY');
  expect(sent).toEqual(['yasmin', 'noor-1', '12345678']);
  expect(joinedClinics(run.results)).toEqual([{ id: 'noor', name: 'عيادة noor' }]);
  // Nobody chose anything for noor-2; it is settled because its clinic was joined through noor-1.
  expect(run.results.get('noor-2')?.status).toBe('superseded');
  // The second run starts from the results of the first. All three chosen rows are answered by
  // then, so the log stays at three.
  await answerInvites({ rows, ...run }, calls, 'ar-SY');
  expect(sent).toHaveLength(3);
});

it('tries again only what can still succeed', async () => {
  const { sent, calls } = makeCalls({
    'noor-1': { status: 'failed', reason: 'network' },
    yasmin: { status: 'failed', reason: 'gone' },
  });
  const intentions: InviteIntentions = new Map([
    ['noor-1', 'accept'],
    ['yasmin', 'accept'],
  ]);
  const run = await answerInvites({ rows, intentions, results: new Map() }, calls, 'ar-SY');
  expect(run.hasFailures).toBe(true);
  await answerInvites({ rows, ...run }, calls, 'ar-SY');
  // A network failure keeps its choice and is sent again, while the invitation that is gone lost
  // its choice after the first run.
  expect(sent).toEqual(['noor-1', 'yasmin', 'noor-1']);
});

/**
 * Imitates the shape that the classifiers read: a code, and where needed an inviteReason, under
 * data.
 */
const refusal = (code: string, more = {}) => ({ data: { code, ...more } });

// Each row holds an error, the reason expected for an invitation and the one expected for a code.
// They differ for NOT_FOUND, and for a disabled membership, which only invitations report as such.
it.each([
  [new TypeError('fetch failed'), 'network', 'network'],
  [refusal('UNAUTHORIZED'), 'session', 'session'],
  [refusal('NOT_FOUND'), 'gone', 'invalid'],
  [refusal('CONFLICT', { inviteReason: 'inviter_left' }), 'inviter_left', 'inviter_left'],
  [refusal('CONFLICT', { inviteReason: 'membership_disabled' }), 'membership_disabled', 'server_error'],
  [refusal('INTERNAL_SERVER_ERROR'), 'server_error', 'server_error'],
])('classifies %j, once as the refusal of an invitation and once of a code', (error, invitation, code) => {
  expect([classifyContactFailure(error).reason, classify(error).reason]).toEqual([invitation, code]);
});

it('counts whoever is a member already as joined', () => {
  const error = refusal('CONFLICT', { inviteReason: 'already_member' });
  expect(contactAcceptResult(error, 'noor')).toMatchObject({ status: 'joined', alreadyMember: true });
  expect(contactAcceptResult(refusal('CONFLICT', { inviteReason: 'inviter_left' }), 'noor').status).toBe('failed');
});
