import { diffFormValuesAgainstRoleDefaults, type PermissionFormValues } from '@quorvelane/domain/teamPolicies';

type Values = PermissionFormValues | null | undefined;

export const serializePermissions = (values: Values): string => JSON.stringify(values ?? null);

/** Whether both give somebody with these roles the same. */
export const samePermissions = (roles: readonly string[], a: Values, b: Values): boolean => {
  const describe = (values: Values) =>
    diffFormValuesAgainstRoleDefaults(values ?? {}, roles)
      .map(({ on, action, effect }) => `${on}.${action}=${effect}`)
      .sort()
      .join(',');
  return describe(a) === describe(b);
};

/** What was saved here a moment ago, and what the device's row held then. */
export type SavedPermissions = { values: PermissionFormValues; syncedAtSave: string };

/** What the invitation changes by now: what was just saved counts until the row has it, or something newer. */
export const permissionsBase = <Current extends Values>(
  current: Current,
  saved: SavedPermissions | undefined,
): Current | PermissionFormValues =>
  saved && serializePermissions(current) === saved.syncedAtSave ? saved.values : current;

export const sendsPermissions = ({ permissionsEditable, dirty }: { permissionsEditable: boolean; dirty: boolean }) =>
  permissionsEditable && dirty;

type Seed = { base: Values; seededFrom: Values; dirty: boolean; matchesBase: boolean };

/** What becomes of the editor when the invitation's permissions have changed beneath it. */
export const editorSeedAction = ({ base, seededFrom, dirty, matchesBase }: Seed) => {
  if (base === seededFrom) return 'keep';
  if (!dirty) return 'reseed';
  return matchesBase ? 'adopt' : 'notice';
};

type Narrowing = { wasEditable: boolean; editable: boolean; dirty: boolean };

/** What becomes of the edits when the right to make them is withdrawn. */
export const scopeNarrowAction = ({ wasEditable, editable, dirty }: Narrowing) => {
  if (!wasEditable || editable) return 'none';
  return dirty ? 'discard_and_tell' : 'discard';
};
