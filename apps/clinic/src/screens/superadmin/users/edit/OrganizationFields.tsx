/*
 * A group of form fields that other forms embed to choose no clinic, an existing one or a new one,
 * and the roles in it. The mode decides which fields are shown and which roles are on offer, while
 * the section lets a wizard show clinic and roles in separate steps. An existing clinic is found
 * through a search as the operator types, and its name is reported to the parent. An effect keeps
 * the roles in line with the mode.
 */
import { classifyUserSearchTerm, toSearchTerm } from '@quorvelane/phone/userSearch';
import { ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS, type OrganizationMode } from '@quorvelane/superadmin-db/accountForms';
import type { ClinicHit } from '@quorvelane/superadmin-db/answers';
import { useStore } from '@tanstack/react-form';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { withFieldGroup } from '#/components/forms/appForm/useAppForm';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { isUnansweredQuery } from '#/screens/superadmin/frame/NoAnswerState';
import { useSettledText } from '#/screens/superadmin/frame/useSettledText';
import { CLINICS_IN_SIGHT } from '../clinicsInSight';
import { defaultRolesForMode, reconcileRolesForMode, roleOptionsForMode } from '../memberRoles';
import { useOrganizationSearch } from '../userData';

/**
 * The entry 'none' is filtered out of the choices when the form doesn't allow it.
 */
const MODES: readonly { value: OrganizationMode; label: string; testID: string }[] = [
  { value: 'none', label: 'بلا عيادة', testID: 'org-mode-none' },
  { value: 'existing', label: 'عيادة موجودة', testID: 'org-mode-existing' },
  { value: 'new', label: 'عيادة جديدة', testID: 'org-mode-new' },
];

/** The `fields` of this group in forms that use the same names. */
export const ORGANIZATION_FIELD_MAP = {
  organizationMode: 'organizationMode',
  organizationId: 'organizationId',
  organizationName: 'organizationName',
  organizationDescription: 'organizationDescription',
  roles: 'roles',
} as const;

/** Owner and city tell clinics of the same name apart. */
const toItem = ({ id, name, ownerName, city }: ClinicHit) => ({
  key: id,
  textValue: [name, ownerName, city].filter(Boolean).join(' · '),
});

/** Called with the chosen clinic's name, owner and city. */
type OnClinicName = (name: string | undefined) => void;

/**
 * Runs the clinic search and returns the props that are spread onto the combobox. The name goes
 * out through onName because the form itself holds only the id.
 */
const useClinicPicker = (chosenId: string | null, onName?: OnClinicName) => {
  const [inputValue, onInputChange] = useState('');
  const term = toSearchTerm(useSettledText(inputValue));
  const can = usePlatformCan();
  const seesAll = can({ on: 'organizations', action: 'read_all' });
  // Operators who only see clinics in their own care may always search these by name.
  const isByName = !seesAll || can({ on: 'organizations', action: 'search_by_name' });
  // The second argument is false in one case: the operator sees all clinics, may not search by
  // name, and the term is classified as a name.
  const query = useOrganizationSearch(term, isByName || classifyUserSearchTerm(term).kind !== 'name');
  const { data, isFetching } = query;
  const items = (data?.data ?? []).map(toItem);
  // Keeps the chosen clinic's name when another search no longer finds it.
  const chosen = useRef<(typeof items)[number]>(undefined);
  // With clinic A chosen and a new search that finds B and C, no item matches, so the ref still
  // holds A and the list becomes A, B, C.
  chosen.current = items.find(({ key }) => key === chosenId) ?? chosen.current;
  // Once the choice is cleared, chosenId is null and no longer equals the kept key, so the old
  // clinic isn't put back into the list.
  const isKept = chosen.current?.key === chosenId && !items.some(({ key }) => key === chosenId);
  const chosenName = chosen.current?.key === chosenId ? chosen.current?.textValue : undefined;
  // Runs again when onName itself changes, so the parent should pass a stable function; a new one
  // on each render would be called after each render.
  useEffect(() => onName?.(chosenName), [chosenName, onName]);
  return {
    items: isKept && chosen.current ? [chosen.current, ...items] : items,
    inputValue,
    onInputChange,
    placeholder: isByName ? 'ابحث باسم العيادة' : 'ابحث ببريد المالك الإلكتروني كاملًا أو رقم هاتفه',
    helperText: seesAll ? undefined : CLINICS_IN_SIGHT,
    loadingState: isFetching ? ('filtering' as const) : ('idle' as const),
    error: isUnansweredQuery(query),
  };
};

type Props = { allowNone: boolean; section: 'all' | 'clinic' | 'roles'; onClinicName?: OnClinicName };

/** A user's clinic, and their roles there. */
export const OrganizationFields = withFieldGroup({
  defaultValues: ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS,
  props: { allowNone: false, section: 'all' } as Props,
  render: function Fields({ group, allowNone, section, onClinicName }) {
    const { organizationMode: mode, organizationId, roles } = useStore(group.store, ({ values }) => values);
    const picker = useClinicPicker(organizationId, onClinicName);

    // Undefined before the first run, so the first mode counts as a change and gets its default
    // roles.
    const lastMode = useRef<OrganizationMode>(undefined);
    useEffect(() => {
      // A change of mode replaces the roles with the new mode's defaults. When only the roles
      // changed, they are reconciled with the mode instead, which keeps the operator's choice as
      // the starting point.
      const fitting = mode === lastMode.current ? reconcileRolesForMode(mode, roles) : defaultRolesForMode(mode);
      lastMode.current = mode;
      // The roles are a dependency of this effect, so setting them runs it again; comparing the
      // contents, not the arrays, ends that loop. With dontUpdateMeta the field isn't marked as
      // touched or dirty by a change the operator didn't make.
      if (fitting.join() !== roles.join()) group.setFieldValue('roles', fitting, { dontUpdateMeta: true });
    }, [mode, roles, group]);

    // The section only decides what is shown: the picker and the roles effect above run in each
    // section.
    const hasClinic = section !== 'roles';
    return (
      <View className="gap-1">
        {hasClinic && (
          <group.AppField name="organizationMode">
            {(field) => (
              <field.RadioGroupField
                label="العيادة"
                options={allowNone ? MODES : MODES.filter(({ value }) => value !== 'none')}
              />
            )}
          </group.AppField>
        )}
        {hasClinic && mode === 'existing' && (
          <group.AppField name="organizationId">
            {(field) => <field.ComboboxField label="اختر العيادة" clearable testID="organization-picker" {...picker} />}
          </group.AppField>
        )}
        {hasClinic && mode === 'new' && (
          <>
            <group.AppField name="organizationName">
              {(field) => (
                <field.TextField label="اسم العيادة" placeholder="مثال: عيادة الأمل" testID="organization-name-input" />
              )}
            </group.AppField>
            <group.AppField name="organizationDescription">
              {(field) => (
                <field.TextAreaField label="وصف العيادة" isOptional testID="organization-description-input" />
              )}
            </group.AppField>
          </>
        )}
        {section !== 'clinic' && mode !== 'none' && (
          <group.AppField name="roles">
            {(field) => (
              <field.CheckboxGroupField
                label="الأدوار في العيادة"
                options={roleOptionsForMode(mode)}
                helperText={
                  mode === 'new'
                    ? 'مالك العيادة الجديدة هو هذا المستخدم — لا يمكن إنشاؤها بلا مالك.'
                    : 'لا يُمنح دور المالك من هنا؛ نقل الملكية إجراء منفصل.'
                }
              />
            )}
          </group.AppField>
        )}
      </View>
    );
  },
});
