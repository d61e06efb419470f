import { diffFormValuesAgainstRoleDefaults, type PermissionFormValues } from '@quorvelane/domain/teamPolicies';

type Values = PermissionFormValues | null | undefined;

export const serializePermissions = (values: Values): string => JSON.stringify(values ?? null);

/** Whether both values result in the same permissions for somebody with these roles. */
export const samePermissions = (roles: readonly string[], a: Values, b: Values): boolean => {
  const describe = (values: Values) =>
    diffFormValuesAgainstRoleDefaults(values ?? {}, roles)
      .map(({ on, action, effect }) => `${on}.${action}=${effect}`)
      .sort()
      .join(',');
  return describe(a) === describe(b);
};

/** The permissions that were just saved, and those of the synced row at that time. */
export type SavedPermissions = { values: PermissionFormValues; syncedAtSave: string };

/** The invitation's current permissions: those that were just saved, until the synced row changes. */
export const permissionsBase = <Current extends Values>(
  current: Current,
  saved: SavedPermissions | undefined,
): Current | PermissionFormValues =>
  saved && serializePermissions(current) === saved.syncedAtSave ? saved.values : current;

export const sendsPermissions = ({ permissionsEditable, dirty }: { permissionsEditable: boolean; dirty: boolean }) =>
  permissionsEditable && dirty;

type Seed = { base: Values; seededFrom: Values; dirty: boolean; matchesBase: boolean };

/** What the editor does when the invitation's permissions have changed elsewhere. */
export const editorSeedAction = ({ base, seededFrom, dirty, matchesBase }: Seed) => {
  if (base === seededFrom) return 'keep';
  if (!dirty) return 'reseed';
  return matchesBase ? 'adopt' : 'notice';
};

type Narrowing = { wasEditable: boolean; editable: boolean; dirty: boolean };

/** What happens to the edits when the user loses the permission to make them. */
export const scopeNarrowAction = ({ wasEditable, editable, dirty }: Narrowing) => {
  if (!wasEditable || editable) return 'none';
  return dirty ? 'discard_and_tell' : 'discard';
};
