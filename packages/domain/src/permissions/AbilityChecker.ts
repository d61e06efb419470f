/*
 * Decides whether an ability can be used now, and collects the reasons if not. `check` looks up
 * the ability's spec, then tests the clinic's lock and a read-only scope, each of which refuses
 * alone, and at last gathers missing permissions and connectivity together. `can` and `assert` are
 * thin forms of it, giving a boolean or throwing. The checker holds no state beyond its inputs; a
 * changed scope means a new checker. `areResultsEqual` compares two results by content.
 */
import { type Ability, isAbilityLockedByOrg, isSameAbility, lookupSpec } from './abilityRegistry.ts';
import type { ConnectivityChecker, ConnectivityReason, ConnectivityRequirement } from './ConnectivityChecker.ts';
import type { OrgLock } from './organizationLock.ts';
import type { PermissionChecker } from './PermissionChecker.ts';
import type { PermissionPredicate } from './predicates.ts';
import { permissionKey } from './registry.ts';

/**
 * `on` and `action` name the permission that is missing, which can differ from the ability that
 * was asked for.
 */
type PermissionReason = { type: 'permission'; code: 'denied' | 'not_a_member'; on: string; action: string };

/** Why something can't be done now. */
export type AbilityReason =
  | PermissionReason
  | ({ type: 'org_state' } & OrgLock)
  | { type: 'record_state'; code: string }
  | ConnectivityReason
  /** The second factor is missing in this session, or was given too long ago. */
  | { type: 'assurance'; code: 'mfa_required' | 'mfa_stale'; maxAgeMinutes: number };

export type AbilityCheckResult = { ok: boolean; reasons: readonly AbilityReason[] };

/** A part of the screen that is read-only, such as the record of an archived patient. */
export type ReadOnlyScope = { code: string; exempt?: readonly Ability[] };

/** One text for every `ReadOnlyScope`: only the records of archived patients are read-only. */
export const READ_ONLY_TEXTS = { title: 'المريض مُؤرشف', body: 'ألغِ أرشفة المريض لتتمكّن من التعديل.' };

export class AbilityDeniedError extends Error {
  override readonly name = 'AbilityDeniedError';
  readonly on: string;
  readonly action: string;
  readonly reasons: readonly AbilityReason[];

  /**
   * The message carries the codes in short, as in
   * "reasons=permission:denied,connectivity:offline"; details such as a date or scope are found in
   * `reasons`.
   */
  constructor({ on, action }: Ability, reasons: readonly AbilityReason[]) {
    const list = reasons.map(({ type, code }) => `${type}:${code}`).join(',');
    super(`Ability denied: on=${on} action=${action} reasons=${list}`);
    this.on = on;
    this.action = action;
    this.reasons = reasons;
  }
}

/**
 * Null for `permission` means no membership: abilities that need a permission are refused, and no
 * lock is known. Null for `connectivity` leaves out that check, so nothing is refused for being
 * offline.
 */
type Inputs = {
  permission: PermissionChecker | null;
  connectivity: ConnectivityChecker | null;
  readOnlyScope?: ReadOnlyScope;
};

const refuse = (reason: AbilityReason): AbilityCheckResult => ({ ok: false, reasons: [reason] });

/** Whether something can be done here and now, and if not, why. */
export class AbilityChecker {
  readonly inputs: Inputs;

  constructor(inputs: Inputs) {
    this.inputs = inputs;
  }

  /**
   * Leaves this checker as it is. The new scope replaces an earlier one, and exemptions are not
   * combined.
   */
  withReadOnlyScope(readOnlyScope: ReadOnlyScope): AbilityChecker {
    return new AbilityChecker({ ...this.inputs, readOnlyScope });
  }

  can(ability: Ability): boolean {
    return this.check(ability).ok;
  }

  assert(ability: Ability): void {
    const { ok, reasons } = this.check(ability);
    if (!ok) throw new AbilityDeniedError(ability, reasons);
  }

  check(ability: Ability): AbilityCheckResult {
    const { on, action } = ability;
    const spec = lookupSpec(on, action);
    // An ability missing from the registry is refused, so a misspelt name can't grant anything.
    if (!spec) return refuse({ type: 'permission', code: 'denied', on, action });

    const { permission, readOnlyScope } = this.inputs;
    const lock = permission?.orgLock;
    // Reading passes the lock and the read-only scope, as both concern abilities that change
    // something. The lock comes first because it holds for the whole clinic.
    if (spec.mutating && lock && isAbilityLockedByOrg(ability)) {
      return refuse({ type: 'org_state', code: lock.code, scheduledFor: lock.scheduledFor });
    }
    if (spec.mutating && readOnlyScope && !readOnlyScope.exempt?.some((exempt) => isSameAbility(exempt, ability))) {
      return refuse({ type: 'record_state', code: readOnlyScope.code });
    }
    // An ability without a permission in its spec gives undefined here and is open to anyone, even
    // without a membership.
    const missing = spec.permission && this.checkPermission(spec.permission);
    // Both kinds are gathered, so that the user learns of a missing permission and a missing
    // network at once.
    const reasons = [...(missing ? [missing] : []), ...this.checkConnectivity(spec.connectivity ?? [])];
    return { ok: reasons.length === 0, reasons };
  }

  /**
   * Returns undefined if the predicate is met. A predicate with a `kind` combines several
   * permissions in `inputs`; without one it is a single pair.
   */
  checkPermission(predicate: PermissionPredicate): PermissionReason | undefined {
    const { permission } = this.inputs;
    if (permission?.can(predicate)) return undefined;
    // The reason names one missing permission of several: the explanation then lists who has that one.
    const inputs = 'kind' in predicate ? predicate.inputs : [predicate];
    // Takes the first input not held. Without a checker that is the first of all, so
    // `treatments.read_any` is reported as `own_treatments.read`. The fallback serves a predicate
    // that fails although each input is held.
    const named = inputs.find((input) => !permission?.can(input)) ?? inputs[0];
    const { on, action } = named ?? { on: '', action: '' };
    return { type: 'permission', code: permission ? 'denied' : 'not_a_member', on, action };
  }

  checkConnectivity(requirements: readonly ConnectivityRequirement[]): ConnectivityReason[] {
    const { connectivity } = this.inputs;
    return connectivity ? requirements.flatMap((requirement) => connectivity.reasons(requirement)) : [];
  }
}

/**
 * Reduces a reason to the details that tell it from others of its type. The type itself is left
 * out, so callers must compare that separately.
 */
const keyOfReason = (reason: AbilityReason): string => {
  switch (reason.type) {
    case 'permission':
      return `${reason.code} ${permissionKey(reason)}`;
    case 'org_state':
      return `${reason.code} ${reason.scheduledFor}`;
    case 'assurance':
      return `${reason.code} ${reason.maxAgeMinutes}`;
    case 'connectivity': {
      // Being offline has no scope, so this has to return before `scope` is read.
      if (reason.code === 'offline') return reason.code;
      const { scope } = reason;
      // The kind is part of the key: a bucket and a stream may both be called "a".
      return `${reason.code} ${scope.kind}:${scope.kind === 'priority' ? scope.priority : scope.name}`;
    }
    default:
      return reason.code;
  }
};

/** Whether two results are the same, so that nothing has to be rendered again. */
export const areResultsEqual = (a: AbilityCheckResult, b: AbilityCheckResult): boolean =>
  a.ok === b.ok &&
  a.reasons.length === b.reasons.length &&
  a.reasons.every((reason, index) => {
    // Reasons are compared place by place, so the same ones in another order count as different.
    const other = b.reasons[index];
    return other?.type === reason.type && keyOfReason(other) === keyOfReason(reason);
  });
