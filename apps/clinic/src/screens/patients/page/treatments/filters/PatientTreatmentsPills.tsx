/*
 * Turns the filters of a patient's treatments into pills, and presses on pills back into filters.
 * Status, payment, doctor and label pills share one list of prefixed strings, which
 * patientTreatmentsSelection translates in both directions; services and dates have custom pills
 * that change the filters directly. Which groups appear depends on the member's rights, and which
 * doctors and services are offered depends on the patient's own treatments. The filters live in
 * usePatientTreatmentsFilters, which both the outer component and the inner one read.
 */
import { useMemo } from 'react';
import { ColoredOptionIcon } from '#/components/pills/ColoredOptionIcon';
import { DateRangeQuickFilterPill } from '#/components/pills/DateRangeQuickFilterPill';
import { filterGroup } from '#/components/pills/filterGroup';
import { PillsAfterPaint, RESET_PILLS } from '#/components/pills/PillsAfterPaint';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import { TabSwipeLockArea } from '#/components/tabs/TabSwipeLockArea';
import { useLiveQuery } from '#/library/data/liveQueries';
import { datePatch, dateRangeFromState } from '#/library/lists/dateRangeFilters';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { TreatmentLabelsIcon } from '#/records/patients/labels/labelIcons';
import { useLabels } from '#/records/patients/labels/useLabels';
import { TreatmentTypeQuickFilterPopover } from '#/records/services/filters/TreatmentTypeQuickFilterPopover';
import { useTreatmentTypeFilterOptions } from '#/records/services/filters/useTreatmentTypeFilterOptions';
import { doctorPillOption } from '#/records/team/doctorPillOption';
import { createBuildDoctorsQuery } from '#/records/team/memberQueries';
import { useDoctors } from '#/records/team/useDoctors';
import { hasSeveralDoctors } from '#/records/team/useIsMultiDoctorOrg';
import { createBuildPatientTreatmentFacetsQuery } from '#/records/treatments/filters/createBuildPatientTreatmentFacetsQuery';
import { DOCTOR_PREFIX, NO_DOCTOR_VALUE } from '#/records/treatments/filters/doctorPills';
import {
  TREATMENT_PAYMENT_STATUS_LABELS,
  TREATMENT_PAYMENT_STATUS_VALUES,
} from '#/records/treatments/filters/treatmentPaymentStatus';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { treatmentStatusPillGroup } from '#/records/treatments/status/treatmentStatusPills';
import {
  filtersFromSelection,
  LABEL_PREFIX,
  PAYMENT_PREFIX,
  selectionFromFilters,
  withTreatmentTypes,
} from './patientTreatmentsSelection';
import { PATIENT_TREATMENTS_LIST, usePatientTreatmentsFilters } from './usePatientTreatmentsFilters';

const TEST_ID = 'patient-treatments';

/**
 * This group and the next are built once for the module, as they depend on neither the patient nor
 * the member.
 */
const statusGroup = treatmentStatusPillGroup();
const paymentGroup = filterGroup(
  'حالة الدفع',
  TREATMENT_PAYMENT_STATUS_VALUES.map((status) => ({
    value: PAYMENT_PREFIX + status,
    label: TREATMENT_PAYMENT_STATUS_LABELS[status],
  })),
);

/** The services and doctors of the patient's treatments: pills of others would find nothing. */
const useFacets = (patientId: string) => {
  // The query builder changes only with the patient, so a render for another reason hands the live
  // query the same one.
  const build = useMemo(() => createBuildPatientTreatmentFacetsQuery(patientId), [patientId]);
  const { data } = useLiveQuery(build, 'patient:treatment-facets');
  // Treatments without a service are dropped, since flatMap flattens the empty array away, but
  // those without a doctor are kept as null, for which there is a pill. Rows with the services A,
  // A and none and the doctors B, none and B give {A} and {B, null}. Until data arrives, both sets
  // are empty.
  return useMemo(
    () => ({
      services: new Set(data?.flatMap(({ treatment_type_id: id }) => id || [])),
      doctors: new Set(data?.map(({ assigned_organization_member_id: id }) => id || null)),
    }),
    [data],
  );
};

/**
 * Returns a list of no groups or one, so that the caller can spread it among the pills. All hooks
 * run before the early return, which keeps their order the same on every render.
 */
const useDoctorGroup = (occurring: ReadonlySet<string | null>, chosen: readonly (string | null)[]) => {
  const doctors = useDoctors();
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildDoctorsQuery(organizationId), [organizationId]);
  // A query that doesn't suspend, since the list must not wait for it.
  const isOffered = hasSeveralDoctors(useLiveQuery(build, 'organization:active-doctors').data ?? []);
  const isListed = useCan({ on: 'team_members', action: 'read' }).ok;
  if (!isOffered || !isListed) return [];
  // A chosen doctor keeps a pill even when none of the treatments has that doctor; without it the
  // active filter could not be switched off by its own pill. The same goes for null, the choice of
  // treatments without a doctor.
  const has = (id: string | null) => occurring.has(id) || chosen.includes(id);
  return [
    filterGroup('الطبيب', [
      ...doctors
        .filter(({ id }) => has(id))
        .map(({ id, userId, name }) => doctorPillOption({ key: id, userId, textValue: name }, DOCTOR_PREFIX)),
      ...(has(null) ? [{ value: NO_DOCTOR_VALUE, label: 'بدون طبيب' }] : []),
    ]),
  ];
};

const useLabelGroup = () => {
  // Loaded before the right is checked, as both are hooks and have to run on each render.
  const { items } = useLabels(useOrganization().organizationId, true, 'treatment');
  if (!useCan({ on: 'treatment_labels', action: 'view' }).ok) return [];
  return [
    filterGroup(
      'الوسوم',
      items.map(({ id, label, hex_color }) => ({
        value: LABEL_PREFIX + id,
        label: label ?? '',
        leading: <ColoredOptionIcon as={TreatmentLabelsIcon} hexColor={hex_color} />,
      })),
    ),
  ];
};

type ServicesProps = Pick<ReturnType<typeof usePatientTreatmentsFilters>, 'filters' | 'setFilters'> & {
  occurring: ReadonlySet<string>;
};

/**
 * A component of its own, since it reads the whole price list in several steps: the other pills are not rendered again
 * with each.
 */
function ServicesPill({ occurring, filters, setFilters, ...look }: ServicesProps) {
  // The popover works with a list, so a missing filter becomes an empty one. On the way back null
  // ids are dropped, and withTreatmentTypes decides how an empty choice is stored.
  const selectedIds = filters.treatmentTypeIds ?? [];
  // The options are limited to services that occur in the treatments. The selected ids are passed
  // separately, as a chosen service need not be among those.
  const options = useTreatmentTypeFilterOptions(selectedIds, {
    listName: `${PATIENT_TREATMENTS_LIST}:services`,
    allowedIds: occurring,
  });
  return (
    <TreatmentTypeQuickFilterPopover
      {...look}
      options={options}
      selectedIds={selectedIds}
      onChange={(ids) =>
        setFilters(
          withTreatmentTypes(
            filters,
            ids.filter((id) => id !== null),
          ),
        )
      }
      testIDPrefix={`${TEST_ID}-services`}
    />
  );
}

type Props = { patientId: string; className?: string };

/** The pills that filter a patient's treatments. They are rendered after the list has been painted. */
export function PatientTreatmentsPills(props: Props) {
  // Only the filters are read here. The queries for doctors, services and labels start in
  // AllPills, so they don't hold up the first paint of the list. Any change of selection reported
  // at this level clears the filters, whatever its value.
  const { filters, clearFilters } = usePatientTreatmentsFilters();
  return (
    <PillsAfterPaint
      size="xs"
      className={props.className}
      selectedValues={selectionFromFilters(filters)}
      onSelectionChange={clearFilters}
    >
      <AllPills {...props} />
    </PillsAfterPaint>
  );
}

function AllPills({ patientId, className }: Props) {
  const { filters, setFilters } = usePatientTreatmentsFilters();
  const { bills, prices } = useTreatmentViewer();
  // The right to the bills and the right to the prices must cover the same treatments: own bills
  // with only others' prices give false, own bills with own prices give true.
  const readsSomeBill = (bills.own && prices.own) || (bills.others && prices.others);
  // The hook stands left of the && on purpose: on the right it would be skipped whenever no bill
  // is readable, and the order of hooks would change between renders.
  const readsPayments = useCan({ on: 'transactions', action: 'read_any' }).ok && readsSomeBill;
  const readsServices = useCan({ on: 'treatment_types', action: 'view' }).ok;
  const facets = useFacets(patientId);
  // Shown as the current selection and also passed as the previous one when a pill is pressed, so
  // that the newly added values can be told from those already chosen.
  const selection = selectionFromFilters(filters);
  const doctorGroup = useDoctorGroup(facets.doctors, filters.doctorIds ?? []);
  const labelGroup = useLabelGroup();
  return (
    <TabSwipeLockArea>
      <QuickActionPills
        mode="scroll"
        size="xs"
        accessibilityLabel="تصفية المعالجات"
        testID={TEST_ID}
        className={className}
        selectedValues={selection}
        onSelectionChange={(next) => setFilters(filtersFromSelection(filters, selection, next.map(String)))}
        pills={[
          ...RESET_PILLS,
          statusGroup,
          ...(readsPayments ? [paymentGroup] : []),
          ...doctorGroup,
          ...labelGroup,
          ...(readsServices
            ? [
                {
                  kind: 'custom' as const,
                  key: 'services',
                  isActive: Boolean(filters.treatmentTypeIds),
                  // The look supplied by the pill row is spread first, so the props named after it
                  // win.
                  render: (look: object) => (
                    <ServicesPill {...look} occurring={facets.services} filters={filters} setFilters={setFilters} />
                  ),
                },
              ]
            : []),
          {
            kind: 'custom',
            key: 'dates',
            isActive: Boolean(filters.startDate || filters.endDate),
            // The new range is laid over the current filters, so the other filters survive;
            // clearing the range resets just the two dates.
            render: (look) => (
              <DateRangeQuickFilterPill
                {...look}
                label="تاريخ البدء"
                value={dateRangeFromState(filters)}
                onChange={(range) => setFilters({ ...filters, ...datePatch(range) })}
                testID={`${TEST_ID}-dates`}
              />
            ),
          },
        ]}
      />
    </TabSwipeLockArea>
  );
}
