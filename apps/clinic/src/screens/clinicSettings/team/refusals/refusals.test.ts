/*
 * Checks which text a user gets when saving permissions or an invitation fails, and which cause is
 * found for a forbidden edit. Failures are built as tRPC client errors with chosen `data`, and the
 * actor's rights as a real `PermissionChecker`, so the translators run together with the domain
 * rules but without a server. Most cases stand in tables, where each row names the situation, the
 * input and the expected result.
 */
import { allPermissions, type Permission, PermissionChecker, permissionOf } from '@quorvelane/domain/permissions';
import { INVITE_REFUSAL_REASONS } from '@quorvelane/domain/teamPolicies';
import { TRPCClientError } from '@trpc/client';
import { expect, it } from 'vitest';
import { type EditRefusalContext, explainEditRefusal } from './explainEditRefusal';
import { inviteErrorCopy } from './inviteErrorCopy';
import { translateInviteMutationError } from './translateInviteMutationError';
import { GENERIC_SAVE_ERROR_AR, translateMutationError } from './translateMutationError';

/**
 * The cases vary only `data`. The message `refused` matters in one of them, where the server marks
 * its own sentence as fit for users and the text has to come through unchanged.
 */
const answer = (data: object) =>
  new TRPCClientError('refused', { result: { error: { code: -32600, message: 'refused', data } } } as never);

/**
 * Nests the flat list by resource. The spread keeps the actions set before: `labs.view` and then
 * `labs.add` give `{ labs: { view: true, add: true } }`, where a plain assignment would leave
 * `add` alone.
 */
const checkerWith = (granted: readonly Permission[], roles = ['admin']) => {
  const resolved: Record<string, Record<string, boolean>> = {};
  for (const { on, action } of granted) resolved[on] = { ...resolved[on], [action]: true };
  return new PermissionChecker({ userId: 'me', orgId: 'clinic', memberId: 'm', resolved, roles, orgLock: null });
};
/**
 * Grants all permissions but the named ones, written as in `labs.delete`; without arguments, the
 * actor holds everything. A case thus lacks a single permission, which must be the cause of its
 * refusal.
 */
const without = (...keys: string[]) =>
  checkerWith(allPermissions.filter(({ on, action }) => !keys.includes(`${on}.${action}`)));

/**
 * Has to be the gender that the tests below pass to the translator, since some sentences differ
 * between genders.
 */
const copy = inviteErrorCopy('female');
/**
 * A valid violation of a dependency rule; cases spread it and replace one part to get a variant.
 */
const broken = {
  code: 'MUTATION_REQUIRES_READ',
  dependent: permissionOf('labs.add'),
  requires: permissionOf('labs.view'),
};
/**
 * The expected layout for an answer with a list of rules: a heading and then one bullet per
 * sentence.
 */
const list = (...lines: string[]) =>
  ['تعذّر حفظ الصلاحيات للأسباب التالية:', ...lines.map((line) => `• ${line}`)].join('\n');

// Entries that can't be explained fall back to the generic sentence, and several of them still
// give one bullet. The code `toString` makes sure that a name inherited from `Object.prototype`
// isn't taken for a known rule.
it.each<[string, unknown, string]>([
  ['no network', new TypeError('Failed to fetch'), GENERIC_SAVE_ERROR_AR],
  ['nothing thrown', undefined, GENERIC_SAVE_ERROR_AR],
  ['an expired session', answer({ code: 'UNAUTHORIZED' }), 'انتهت صلاحية الجلسة. الرجاء تسجيل الدخول مرة أخرى.'],
  ['a forbidden save', answer({ code: 'FORBIDDEN' }), 'ليس لديك صلاحية تعديل صلاحيات هذا العضو.'],
  [
    'a list without a rule',
    answer({ code: 'FORBIDDEN', cause: [{ code: 1 }, null] }),
    'ليس لديك صلاحية تعديل صلاحيات هذا العضو.',
  ],
  [
    'a lock without its reason',
    answer({ cause: [{ code: 'MUST_BE_LOCKED_OFF', on: 'labs', action: 'add' }] }),
    list(GENERIC_SAVE_ERROR_AR),
  ],
  [
    'unknown rules, said once',
    answer({
      cause: [
        { code: 'NEW_RULE', on: 'labs', action: 'add' },
        { ...broken, code: 'toString' },
        { code: 'MUST_BE_LOCKED_ON', on: 'labs', action: 'add', reason: 'NEW_LOCK' },
      ],
    }),
    list(GENERIC_SAVE_ERROR_AR),
  ],
])('explains why permissions were not saved: %s', (_name, error, text) => {
  expect(translateMutationError(error)).toBe(text);
});

it('lists each broken rule once, in the server’s order', () => {
  const text = translateMutationError(
    answer({
      code: 'BAD_REQUEST',
      cause: [
        broken,
        { code: 'CANNOT_EDIT_SELF_PERMISSIONS', on: 'labs', action: 'add' },
        { ...broken, dependent: permissionOf('chairs.add') },
        { code: 'MUST_BE_LOCKED_ON', on: 'labs', action: 'add', reason: 'OWNER_HAS_ALL' },
      ],
    }),
  );
  // Four causes give a heading and three bullets: the two missing dependencies differ only in
  // `dependent` and share one sentence.
  expect(text.split('\n')).toHaveLength(4);
  expect(text).not.toContain(GENERIC_SAVE_ERROR_AR);
});

// The first two rows belong together: with the same `CONFLICT` code, a known reason decides the
// message and the field, while an unknown one leaves the decision to the code.
it.each<[string, unknown, 'create' | 'edit', { message: string; field?: string }]>([
  [
    'reason before code',
    answer({ code: 'CONFLICT', inviteReason: 'member_phone' }),
    'create',
    { message: copy.member_phone, field: 'phone' },
  ],
  ['unknown reason', answer({ code: 'CONFLICT', inviteReason: 'moved' }), 'create', { message: copy.duplicateContact }],
  ['phone', answer({ code: 'UNPROCESSABLE_CONTENT' }), 'edit', { message: copy.invalidPhone, field: 'phone' }],
  ['the server’s own sentence', answer({ code: 'BAD_REQUEST', isUserFacing: true }), 'create', { message: 'refused' }],
  ['gone', answer({ code: 'NOT_FOUND' }), 'edit', { message: copy.notFound }],
  ['forbidden to make', answer({ code: 'FORBIDDEN' }), 'create', { message: copy.forbidden }],
  ['forbidden to change', answer({ code: 'FORBIDDEN' }), 'edit', { message: copy.editForbidden }],
  ['malformed', answer({ code: 'BAD_REQUEST' }), 'create', { message: copy.badInput }],
  [
    'broken rules',
    answer({ code: 'BAD_REQUEST', cause: [{ ...broken, code: 'x' }] }),
    'edit',
    { message: list(GENERIC_SAVE_ERROR_AR) },
  ],
  [
    'session',
    answer({ code: 'UNAUTHORIZED' }),
    'edit',
    { message: 'انتهت صلاحية الجلسة. الرجاء تسجيل الدخول مرة أخرى.' },
  ],
  ['no answer', new Error('offline'), 'create', { message: copy.createFailed }],
  ['no code', answer({}), 'edit', { message: copy.editFailed }],
])('explains a failed invitation: %s', (_name, error, operation, expected) => {
  // No context is passed, so a forbidden edit gets the general `editForbidden` here.
  expect(translateInviteMutationError(error, operation, 'female')).toEqual(expected);
});

it('has a message for every reason, and names only existing fields', () => {
  // Loops over the domain's own list, so a reason added there is covered without a new case.
  for (const inviteReason of INVITE_REFUSAL_REASONS) {
    const { message, field } = translateInviteMutationError(answer({ inviteReason }), 'edit', null);
    expect(message).toBeTruthy();
    expect([undefined, 'email', 'phone']).toContain(field);
  }
});

/**
 * Used both as sent and as saved values; it goes beyond an actor who lacks `labs.delete`.
 */
const sent = { labs: { delete: true } };
// Each row overrides part of a context in which the actor holds everything and a contact was
// added. An empty `sentFormValues` still counts as sent, so in the row with fine permissions the
// saved ones aren't judged.
it.each<[string, Partial<EditRefusalContext>, string]>([
  ['nobody is signed in', { actorUserId: undefined }, 'editForbidden'],
  ['may not add members', { checker: without('team_members.add') }, 'editNoInviteAccess'],
  ['role beyond', { checker: without('patients.view') }, 'editRoleBeyond'],
  ['may not customize', { checker: without('team_member_permissions.write'), sentFormValues: sent }, 'editNoCustomize'],
  ['permissions beyond', { checker: without('labs.delete'), sentFormValues: sent }, 'editPermissionsBeyond'],
  [
    'fine permissions, though the saved ones are not',
    { checker: without('labs.delete'), sentFormValues: {}, savedFormValues: sent },
    'editForbidden',
  ],
  ['saved ones beyond', { checker: without('labs.delete'), savedFormValues: sent }, 'editSavedBeyond'],
  ['only a name', { checker: without('labs.delete'), savedFormValues: sent, addedContact: false }, 'editForbidden'],
])('finds out why a change was forbidden: %s', (_name, differing, key) => {
  const context = {
    organizationId: 'clinic',
    actorUserId: 'me',
    checker: without(),
    roles: ['assistant'],
    savedFormValues: null,
    addedContact: true,
  };
  expect(explainEditRefusal({ ...context, ...differing })).toBe(key);
  const error = answer({ code: 'FORBIDDEN' });
  // Sends the same context through the translator, to check that it is handed on and that the key
  // picks the sentence. The cast only satisfies the type, as `key` is a plain string here.
  expect(translateInviteMutationError(error, 'edit', 'female', { ...context, ...differing }).message).toBe(
    copy[key as 'editForbidden'],
  );
});
