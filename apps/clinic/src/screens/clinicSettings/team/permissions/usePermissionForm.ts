import { allPermissions, type Permission, permissionKey } from '@quorvelane/domain/permissions';
import { deletionRules, type PermissionFormValues, type PolicyDescriptor } from '@quorvelane/domain/teamPolicies';
import { type FormApi, getIn, setIn } from 'final-form';
import { useCallback, useEffect } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { isSameContent } from '#/utils/isSameContent';
import { isHiddenSlot } from './permissionGroups';
import { changedValues } from './permissionValues';

const NOTHING: PermissionFormValues = {};

/** The permissions in a form: under one of its fields, or as all that it holds. */
const placeIn = (form: FormApi, pathPrefix: string | undefined) => ({
  fieldOf: (permission: Permission) =>
    pathPrefix ? `${pathPrefix}.${permissionKey(permission)}` : permissionKey(permission),
  read: (all: object | undefined): PermissionFormValues =>
    (all && pathPrefix ? getIn(all, pathPrefix) : all) ?? NOTHING,
  write: (values: PermissionFormValues) =>
    pathPrefix ? setIn(form.getState().initialValues ?? {}, pathPrefix, values) : values,
});

/**
 * Begins the form anew with other values; what somebody has touched stays theirs. As starting values, since only what
 * differs from those counts as touched.
 */
const seed = (form: FormApi, pathPrefix: string | undefined, seedValues: PermissionFormValues) => {
  const { fieldOf, read, write } = placeIn(form, pathPrefix);
  const { values, initialValues } = form.getState();
  const began = read(initialValues);
  if (isSameContent(began, seedValues)) return;
  const touched = allPermissions.flatMap((permission) => {
    const { on, action } = permission;
    const value = read(values)[on]?.[action];
    return value === began[on]?.[action] ? [] : [{ permission, value }];
  });
  form.batch(() => {
    form.initialize(write(seedValues));
    for (const { permission, value } of touched) {
      // Without a starting value it is locked for whoever edits it.
      const isFree = seedValues[permission.on]?.[permission.action] !== undefined;
      form.change(fieldOf(permission), isFree ? value : undefined);
    }
  });
};

type Options = {
  policy: PolicyDescriptor;
  pathPrefix?: string;
  /** What the form begins with; absent where that stands in it already. */
  seedValues?: PermissionFormValues;
};

export const usePermissionForm = ({ policy, pathPrefix, seedValues }: Options) => {
  const form = useForm();
  const { values: all, initialValues } = useFormState({ subscription: { values: true, initialValues: true } });

  // A form tells only of its known fields whether somebody changed them.
  useEffect(() => {
    const { fieldOf } = placeIn(form, pathPrefix);
    const forget: (() => void)[] = [];
    form.batch(() => {
      for (const permission of allPermissions) forget.push(form.registerField(fieldOf(permission), () => {}, {}));
    });
    return () =>
      form.batch(() => {
        for (const unregister of forget) unregister();
      });
  }, [form, pathPrefix]);

  useEffect(() => {
    if (seedValues) seed(form, pathPrefix, seedValues);
  }, [form, pathPrefix, seedValues]);

  const change = useCallback(
    (permissions: readonly Permission[], isOn: boolean) => {
      const { fieldOf, read } = placeIn(form, pathPrefix);
      const began = read(form.getState().initialValues);
      const isChanged = (permission: Permission) =>
        permissions.some(({ on, action }) => permission.on === on && permission.action === action);
      const dependents = [...policy.diffRules, ...deletionRules].flatMap(({ requires, dependent }) =>
        isChanged(requires) ? [dependent] : [],
      );
      form.batch(() => {
        for (const permission of permissions) form.change(fieldOf(permission), isOn);
        for (const permission of dependents) {
          if (!isOn) form.change(fieldOf(permission), false);
          // Nobody sees it: it comes back as it was.
          else if (isHiddenSlot(permission))
            form.change(fieldOf(permission), began[permission.on]?.[permission.action]);
        }
      });
    },
    [form, pathPrefix, policy],
  );
  const toggle = useCallback((on: string, action: string, isOn: boolean) => change([{ on, action }], isOn), [change]);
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
  const replace = (wanted: PermissionFormValues) => {
    const { fieldOf } = placeIn(form, pathPrefix);
    form.batch(() => {
      for (const permission of allPermissions) {
        form.change(fieldOf(permission), wanted[permission.on]?.[permission.action]);
      }
    });
  };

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
