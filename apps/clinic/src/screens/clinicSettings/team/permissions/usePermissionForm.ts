/*
 * Lets a react-final-form form edit permissions, either as the whole form or below one of its
 * fields. The hook registers a field for each permission, then loads the seed as initial values
 * while carrying over what the user has changed; the form state is the only store, and the
 * returned values are read from it on each render. Toggles pass through `change`, which also
 * adjusts the permissions that depend on the changed ones, while `replace` writes a complete set
 * of values as given.
 */
import { allPermissions, type Permission, permissionKey } from '@quorvelane/domain/permissions';
import { deletionRules, type PermissionFormValues, type PolicyDescriptor } from '@quorvelane/domain/teamPolicies';
import { type FormApi, getIn, setIn } from 'final-form';
import { useCallback, useEffect } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { isSameContent } from '#/utils/isSameContent';
import { isHiddenSlot } from './permissionGroups';
import { changedValues } from './permissionValues';

/**
 * One shared object, so an empty form reads as the same value each time.
 */
const NOTHING: PermissionFormValues = {};

/** Access to the permissions in a form: below the field `pathPrefix`, or as the whole form. */
const placeIn = (form: FormApi, pathPrefix: string | undefined) => ({
  // final-form takes the dots in a field name as a path, so these names must lead to the same
  // place that `read(...)[on][action]` looks at.
  fieldOf: (permission: Permission) =>
    pathPrefix ? `${pathPrefix}.${permissionKey(permission)}` : permissionKey(permission),
  read: (all: object | undefined): PermissionFormValues =>
    (all && pathPrefix ? getIn(all, pathPrefix) : all) ?? NOTHING,
  // `form.initialize` sets the initial values of the whole form. With a prefix, the seed is
  // therefore put into the present ones, or the other fields would lose theirs.
  write: (values: PermissionFormValues) =>
    pathPrefix ? setIn(form.getState().initialValues ?? {}, pathPrefix, values) : values,
});

/**
 * Replaces the initial values of the form, and keeps what the user has changed. They must be initial values, since a
 * field counts as changed only if it differs from those.
 */
const seed = (form: FormApi, pathPrefix: string | undefined, seedValues: PermissionFormValues) => {
  const { fieldOf, read, write } = placeIn(form, pathPrefix);
  const { values, initialValues } = form.getState();
  const began = read(initialValues);
  // An equal seed ends here even if it is a new object, so a re-render doesn't initialize the form
  // again.
  if (isSameContent(began, seedValues)) return;
  // Must be collected before `initialize`, which by default overwrites the current values. The
  // comparison is with the old initial values: if `labs.add` began as `false` and the user ticked
  // it, `true` is written back after seeding, and if the new seed has `true` as well, the field no
  // longer counts as changed.
  const touched = allPermissions.flatMap((permission) => {
    const { on, action } = permission;
    const value = read(values)[on]?.[action];
    return value === began[on]?.[action] ? [] : [{ permission, value }];
  });
  form.batch(() => {
    form.initialize(write(seedValues));
    for (const { permission, value } of touched) {
      // A permission without an initial value is locked for the user.
      const isFree = seedValues[permission.on]?.[permission.action] !== undefined;
      form.change(fieldOf(permission), isFree ? value : undefined);
    }
  });
};

type Options = {
  policy: PolicyDescriptor;
  pathPrefix?: string;
  /** The initial values; absent where the form has them already. */
  seedValues?: PermissionFormValues;
};

export const usePermissionForm = ({ policy, pathPrefix, seedValues }: Options) => {
  const form = useForm();
  const { values: all, initialValues } = useFormState({ subscription: { values: true, initialValues: true } });

  // final-form knows only of registered fields whether they were changed.
  useEffect(() => {
    const { fieldOf } = placeIn(form, pathPrefix);
    const forget: (() => void)[] = [];
    form.batch(() => {
      // The empty subscription asks for no field state; renders come from `useFormState` above.
      for (const permission of allPermissions) forget.push(form.registerField(fieldOf(permission), () => {}, {}));
    });
    return () =>
      form.batch(() => {
        for (const unregister of forget) unregister();
      });
  }, [form, pathPrefix]);

  // Stays below the registering effect: React runs the effects of a component in order, so the
  // fields are registered when `seed` changes them.
  useEffect(() => {
    if (seedValues) seed(form, pathPrefix, seedValues);
  }, [form, pathPrefix, seedValues]);

  const change = useCallback(
    (permissions: readonly Permission[], isOn: boolean) => {
      const { fieldOf, read } = placeIn(form, pathPrefix);
      const began = read(form.getState().initialValues);
      const isChanged = (permission: Permission) =>
        permissions.some(({ on, action }) => permission.on === on && permission.action === action);
      // If `labs.add` requires `labs.view`, unticking `labs.view` unticks `labs.add` too, while
      // ticking it leaves a visible `labs.add` as it was.
      const dependents = [...policy.diffRules, ...deletionRules].flatMap(({ requires, dependent }) =>
        isChanged(requires) ? [dependent] : [],
      );
      form.batch(() => {
        for (const permission of permissions) form.change(fieldOf(permission), isOn);
        // Runs after the direct changes, so its values win: a hidden permission that a subgroup
        // has just ticked goes back to its initial value if the permission it requires was ticked
        // along with it.
        for (const permission of dependents) {
          if (!isOn) form.change(fieldOf(permission), false);
          // A hidden permission returns to its initial value, since nobody could tick it.
          else if (isHiddenSlot(permission))
            form.change(fieldOf(permission), began[permission.on]?.[permission.action]);
        }
      });
    },
    [form, pathPrefix, policy],
  );
  const toggle = useCallback((on: string, action: string, isOn: boolean) => change([{ on, action }], isOn), [change]);
  // Hands the whole group to `change` at once, so that it is one batch. Locked slots are skipped,
  // and an unknown resource changes nothing.
  const toggleSubgroup = useCallback(
    (on: string, isOn: boolean) =>
      change(
        Object.entries(policy.slots[on] ?? {}).flatMap(([action, { kind }]) =>
          kind === 'toggleable' ? [{ on, action }] : [],
        ),
        isOn,
      ),
    [change, policy],
  );
  // Goes through all permissions, so one that `wanted` lacks becomes `undefined` instead of
  // keeping its old value. The initial values stay, and dependents aren't adjusted.
  const replace = (wanted: PermissionFormValues) => {
    const { fieldOf } = placeIn(form, pathPrefix);
    form.batch(() => {
      for (const permission of allPermissions) {
        form.change(fieldOf(permission), wanted[permission.on]?.[permission.action]);
      }
    });
  };

  // `isPristine` looks at the permissions alone, not at other fields of the form, and is true
  // again once a change has been undone.
  const { read } = placeIn(form, pathPrefix);
  const values = read(all);
  return {
    values,
    isPristine: Object.keys(changedValues(read(initialValues), values)).length === 0,
    toggle,
    toggleSubgroup,
    replace,
  };
};
