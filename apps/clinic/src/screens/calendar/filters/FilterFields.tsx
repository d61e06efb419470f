/*
 * Renders the inputs of a form over `FilterFormValues`: appointment filters, blocked periods, and
 * a checkbox for cancelled appointments. Inputs are tied to the surrounding form by their `name`,
 * so the components here pass no values to each other and must be rendered inside such a form.
 * Permissions decide what appears: without `read_any` on appointments, only the blocked periods
 * remain. The services field and the checkbox also read form values themselves, so they follow the
 * choice while it is still being edited.
 */
import { COLLEAGUE_ROLES } from '@quorvelane/domain/permissions/roles';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { MultiComboBoxField, MultiSelectField } from '#/components/forms/fieldKit/choiceFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { CheckboxField } from '#/components/forms/fieldKit/valueFields';
import { useInitialFocus } from '#/components/layers/initialFocus';
import { withNullOption } from '#/components/pickers/comboboxItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useIsTouch } from '#/components/viewport';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { APPOINTMENT_STATUS_LABELS, APPOINTMENT_STATUSES } from '#/records/appointments/appointmentStatus';
import { usePatientCombobox } from '#/records/patients/pickers/usePatientCombobox';
import { ChairMultiComboboxField } from '#/records/schedules/chairs/ChairMultiComboboxField';
import {
  NO_TREATMENT_LABEL,
  useTreatmentTypeFilterOptions,
} from '#/records/services/filters/useTreatmentTypeFilterOptions';
import { TASK_ROLE_LABELS } from '#/records/tasks/filters/taskAssignees';
import { AssignedDoctorMultiComboboxField } from '#/records/team/AssignedDoctorMultiComboboxField';
import { getFullName } from '#/utils/getFullName';
import { BLOCKED_NONE_KEY, BLOCKED_ORG_WIDE_KEY, blockedMemberKey, blockedRoleKey } from './blockedPeriods';
import type { FilterFormValues } from './filtersForm';

/**
 * Built once from `APPOINTMENT_STATUSES`, so the options keep the order of that list and a status
 * added there is offered here too.
 */
const STATUSES = APPOINTMENT_STATUSES.map((status) => ({
  key: status,
  textValue: APPOINTMENT_STATUS_LABELS[status],
}));

/** The fields of the filters drawer, in pairs where there is room. */
export function FilterFields() {
  // Used twice below, so that the appointment fields and the checkbox for cancelled appointments
  // appear or vanish together.
  const canSeeAppointments = useCan({ on: 'appointments', action: 'read_any' }).ok;
  return (
    <>
      <View className="flex-row flex-wrap gap-x-3 gap-y-4">
        {canSeeAppointments && <AppointmentFields />}
        <Cell>
          <BlockedPeriodsField />
        </Cell>
      </View>
      {canSeeAppointments && <CancelledField />}
    </>
  );
}

/**
 * Returns a fragment rather than a View, so that its cells become direct children of the wrapping
 * row in `FilterFields` and pair up with the cell of the blocked periods. Services and statuses
 * need no permission beyond the one that the caller has checked.
 */
function AppointmentFields() {
  // A denied permission removes the whole `Cell` and not just the field in it, since an empty cell
  // would still take up its share of the row.
  const canSeePatients = useCan({ on: 'patients', action: 'view' }).ok;
  const canSeeDoctors = useCan({ on: 'team_members', action: 'read' }).ok;
  const canSeeChairs = useCan({ on: 'chairs', action: 'read' }).ok;
  return (
    <>
      {canSeePatients && (
        <Cell>
          <PatientsField />
        </Cell>
      )}
      <Cell>
        <ServicesField />
      </Cell>
      {canSeeDoctors && (
        <Cell>
          <AssignedDoctorMultiComboboxField<FilterFormValues>
            name="assignedOrganizationMemberIds"
            label="الأطباء"
            placeholder="كل الأطباء"
            isCompact
            nullOption={{ textValue: 'بدون طبيب' }}
          />
        </Cell>
      )}
      {canSeeChairs && (
        <Cell>
          <ChairMultiComboboxField<FilterFormValues>
            name="assignedChairIds"
            label="الكراسي"
            placeholder="كل الكراسي"
            includeArchived
            isCompact
            nullOption={{ textValue: 'بدون كرسي' }}
          />
        </Cell>
      )}
      <Cell>
        <MultiSelectField<FilterFormValues>
          name="statuses"
          label="الحالات"
          placeholder="كل الحالات"
          isCompact
          isValidatable={false}
          searchable="never"
          items={STATUSES}
        />
      </Cell>
    </>
  );
}

/** Half the panel's width; all of it on phones. */
const Cell = ({ children }: { children: ReactNode }) => (
  <View className="w-full md:w-auto md:min-w-[45%] md:flex-1">{children}</View>
);

/**
 * The props of the hook are spread first, so the name, label and flags given here win over any of
 * the same name. On touch devices the ref stays undefined and the field does not claim the focus,
 * because focusing a text input there tends to bring up the on-screen keyboard.
 */
function PatientsField() {
  const { organizationId } = useOrganization();
  // Called even where touch leaves the result unused, because hooks must run in the same order on
  // each render.
  const initialFocus = useInitialFocus();
  return (
    <MultiComboBoxField<FilterFormValues>
      ref={useIsTouch() ? undefined : initialFocus}
      {...usePatientCombobox({ organizationId })}
      name="patientProfileIds"
      label="المرضى"
      placeholder="ابحث عن المريض"
      isCompact
      isValidatable={false}
      textComponent={SensitiveText}
    />
  );
}

/**
 * `items` comes after the spread and so replaces the list from the hook with one that also has an
 * entry for null, which stands for appointments without a treatment.
 */
function ServicesField() {
  // The form may hold no value while nothing is chosen, hence the empty list. The chosen ids go
  // into the hook, so the options can take them into account.
  const chosen = useFormValue<(string | null)[]>('treatmentTypeIds') ?? [];
  const services = useTreatmentTypeFilterOptions(chosen);
  return (
    <MultiComboBoxField<FilterFormValues>
      {...services}
      items={withNullOption(services, { textValue: NO_TREATMENT_LABEL })}
      name="treatmentTypeIds"
      label="الخدمات"
      placeholder="كل الخدمات"
      isCompact
      isValidatable={false}
    />
  );
}

/** Only while no statuses are chosen: these decide about cancelled appointments themselves. */
const CancelledField = () =>
  !useFormValue<string[]>('statuses')?.length && (
    <CheckboxField<FilterFormValues>
      name="includeCanceled"
      label="إظهار المواعيد الملغاة"
      isValidatable={false}
      testID="appointment-filters-cancelled"
    />
  );

/**
 * The options that do not depend on the members. Their keys come from the helpers that
 * `resolveBlockedPeriodsScope` also compares with; a role key built in another way would match no
 * one there.
 */
const PERIODS = [
  { key: BLOCKED_NONE_KEY, textValue: 'إخفاء الكل' },
  { key: BLOCKED_ORG_WIDE_KEY, textValue: 'إغلاق العيادة' },
  ...COLLEAGUE_ROLES.map((role) => ({ key: blockedRoleKey(role), textValue: TASK_ROLE_LABELS[role] })),
];

/**
 * Lists the fixed options first, then one for each member. A mix such as `member.a` with `none` is
 * settled when the form is applied, where only `none` is kept.
 */
function BlockedPeriodsField() {
  // The prefix in the key keeps a member's id apart from `none` and the role keys. A member whose
  // name comes out empty gets a substitute text, as the option would otherwise be blank.
  const members = useOrganizationMembers().map((member) => ({
    key: blockedMemberKey(member.id),
    textValue: getFullName(member) || '(بدون اسم)',
  }));
  return (
    <MultiSelectField<FilterFormValues>
      name="blockedPeriods"
      label="فترات بلا مواعيد"
      placeholder="كل الفترات"
      isCompact
      isValidatable={false}
      items={[...PERIODS, ...members]}
      textComponent={SensitiveText}
    />
  );
}
