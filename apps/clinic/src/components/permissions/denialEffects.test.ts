/*
 * Checks `resolveEffect` as a table: each row gives a choice and the reasons for a refusal, and
 * expects one effect for touch and one for mouse. The rows cover the defaults, the explicit
 * choices and the reasons that override them.
 */
import type { AbilityReason } from '@quorvelane/domain/permissions';
import { expect, it } from 'vitest';
import { type DenialEffectSpec, resolveEffect } from './denialEffects';

/**
 * The resolver looks only at `type`, so the other fields merely satisfy the type `AbilityReason`.
 */
const denied: AbilityReason = { type: 'permission', code: 'denied', on: 'patients', action: 'add' };
const offline: AbilityReason = { type: 'connectivity', code: 'offline' };
const archived: AbilityReason = { type: 'record_state', code: 'patient_archived' };
const locked: AbilityReason = { type: 'org_state', code: 'pending_deletion', scheduledFor: 5 };
const unproven: AbilityReason = { type: 'assurance', code: 'mfa_required', maxAgeMinutes: 5 };

// The order of the reasons doesn't matter to the overrides: an archived record wins even as the
// second one. A locked clinic replaces only "explain" and "step-up": with { touch: 'step-up',
// nonTouch: 'hide' }, touch becomes "deny" while the mouse keeps "hide".
it.each<[string, DenialEffectSpec, AbilityReason[], touch: string, mouse: string]>([
  ['nothing chosen', undefined, [denied, offline], 'deny', 'disable-with-tooltip'],
  ['no reasons', undefined, [], 'deny', 'disable-with-tooltip'],
  ['no second factor', undefined, [unproven], 'step-up', 'step-up'],
  ['an archived record', undefined, [archived], 'hide', 'hide'],
  ['an archived record, whatever was chosen', 'explain', [denied, archived], 'hide', 'hide'],
  ['a locked clinic', undefined, [unproven, locked], 'deny', 'disable-with-tooltip'],
  ['a locked clinic, where nobody can help', 'explain', [locked], 'deny', 'disable-with-tooltip'],
  ['a locked clinic, where no factor helps', { touch: 'step-up', nonTouch: 'hide' }, [locked], 'deny', 'hide'],
  ['a locked clinic, hidden by choice', 'hide', [locked], 'hide', 'hide'],
  ['one chosen for each pointer', { touch: 'explain', nonTouch: 'deny' }, [denied], 'explain', 'deny'],
  ['a function that chooses nothing', () => undefined, [denied], 'deny', 'disable-with-tooltip'],
  ['a function that chooses by the reasons', ([first]) => (first ? 'explain' : 'hide'), [denied], 'explain', 'explain'],
])('chooses what a refused control does: %s', (_, spec, reasons, touch, mouse) => {
  // Comparing both pointers as one pair shows the two results together when a row fails.
  expect([resolveEffect(spec, reasons, true), resolveEffect(spec, reasons, false)]).toEqual([touch, mouse]);
});
