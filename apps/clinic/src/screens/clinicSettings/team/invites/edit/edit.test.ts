/*
 * Checks the pure functions behind editing an invitation: which changes are sent, which contacts
 * can be added, and how edits meet changes from elsewhere. They take plain values, so neither a
 * form nor a server is needed.
 */
import { expect, it } from 'vitest';
import { addableContacts, pendingClearedContacts } from './inviteContacts';
import { editorSeedAction, permissionsBase, samePermissions, serializePermissions } from './invitePermissions';
import { type EditInviteFormValues, toInviteUpdate } from './toInviteUpdate';

const began: EditInviteFormValues = {
  name: 'هالة قبّاني',
  honorific: 'dr_f',
  hasEmail: false,
  email: '',
  hasPhone: false,
  phone: '',
};
/**
 * Permissions are off here, so rows that edit them without turning this on expect them to be left
 * out.
 */
const everything = { canAddEmail: true, canAddPhone: true, sendsPermissions: false };

// Each row gives a label, the changed values, the changed flags and the expected update. In the
// first row only spaces surround the name, which trimming removes, so nothing is sent.
it.each<[string, Partial<EditInviteFormValues>, Partial<typeof everything>, object]>([
  ['nothing', { name: ' هالة قبّاني ' }, {}, {}],
  ['a name taken away', { name: ' ' }, {}, { name: null }],
  ['another honorific', { honorific: 'mrs' }, {}, { title: 'mrs', gender: 'female' }],
  [
    'an address and a number',
    { hasEmail: true, email: ' hala@example.com ', hasPhone: true, phone: '+963944123456' },
    {},
    { email: 'hala@example.com', phone: '+963944123456' },
  ],
  ['contacts that were switched off, or are empty', { email: 'hala@example.com', hasPhone: true, phone: ' ' }, {}, {}],
  ['a contact that may no longer be added', { hasEmail: true, email: 'a@b.co' }, { canAddEmail: false }, {}],
  ['permissions that may not be changed', { permissionFormValues: { labs: { add: true } } }, {}, {}],
  ['permissions, none of them left', {}, { sendsPermissions: true }, { metadata: { formValues: {} } }],
])('sends only what was changed: %s', (_name, changed, sent, update) => {
  expect(toInviteUpdate(began, { ...began, ...changed }, { ...everything, ...sent })).toEqual(update);
});

const reachable = { invited_email: 'a@b.co', invited_phone: null, code_expires_at: null, metadata: null };

it('adds only contacts that an invitation lacks or has just lost, and none to one by code', () => {
  expect(addableContacts(reachable)).toEqual({ email: false, phone: true, hasNone: false });
  // The row still has the address, but it counts as missing because it was just removed; with no
  // number either, the invitation has no contact at all.
  expect(addableContacts(reachable, ['email'])).toEqual({ email: true, phone: true, hasNone: true });
  const byCode = { ...reachable, invited_email: null };
  // Either sign alone marks an invitation by code, and then even its empty contacts can't be
  // added.
  for (const differing of [{ code_expires_at: '2026-01-01' }, { metadata: '{"awaitingCode":true}' }]) {
    expect(addableContacts({ ...byCode, ...differing })).toEqual({ email: false, phone: false, hasNone: false });
  }
});

it('remembers a contact that the server removed only while the synced row still has it', () => {
  const cleared = [{ kind: 'email', value: 'a@b.co' }] as const;
  // Expects the very same array, not a copy, if nothing was dropped.
  expect(pendingClearedContacts(cleared, reachable)).toBe(cleared);
  expect(pendingClearedContacts(cleared, { ...reachable, invited_email: 'new@b.co' })).toEqual([]);
});

it('treats different values with the same result as the same permissions', () => {
  const roles = ['doctor'];
  // The comparison uses the differences from the role's defaults, so viewing named beside deleting
  // changes nothing for a doctor.
  expect(samePermissions(roles, { labs: { delete: true } }, { labs: { delete: true, view: true } })).toBe(true);
  // Null counts as no changes, and denying what a doctor lacks by default isn't a difference.
  expect(samePermissions(roles, null, { team_members: { delete: false } })).toBe(true);
  expect(samePermissions(roles, null, { team_members: { delete: true } })).toBe(false);
});

it('counts just saved permissions as the invitation’s until the synced row has changed', () => {
  const [before, after, values] = [{ labs: { add: true } }, { labs: { add: false } }, { chairs: { add: true } }];
  const saved = { values, syncedAtSave: serializePermissions(before) };
  // The copy shows that the content of the row's permissions is compared here, not the object.
  expect(permissionsBase({ ...before }, saved)).toBe(values);
  expect(permissionsBase(after, saved)).toBe(after);
  expect(permissionsBase(null, undefined)).toBe(null);
});

it('replaces edited permissions only if nothing was chosen, and tells of a colleague’s change otherwise', () => {
  const [before, after] = [{ labs: { add: true } }, { labs: { add: false } }];
  // The base is another object than the seed, with edits that don't match it: the one case that
  // needs a notice. The lines below change one condition each.
  const state = { base: after, seededFrom: before, dirty: true, matchesBase: false };
  expect(editorSeedAction(state)).toBe('notice');
  expect(editorSeedAction({ ...state, matchesBase: true })).toBe('adopt');
  expect(editorSeedAction({ ...state, dirty: false })).toBe('reseed');
  expect(editorSeedAction({ ...state, seededFrom: after })).toBe('keep');
});
