/*
 * Lets the viewer narrow the treatments by status, doctor, service, start date, patient, teeth and
 * labels. The filters stay with the parent: pills read them from the props, and each choice hands
 * a complete new filters object to `onChange`. Status and doctor go through one flat selection
 * that is translated from and to filters, while the custom pills write their own field directly.
 * The full row is wrapped in `PillsAfterPaint`, where a change of selection clears all filters.
 */
import Stethoscope from 'lucide-react-native/icons/stethoscope';
import { memo } from 'react';
import { DateRangeQuickFilterPill } from '#/components/pills/DateRangeQuickFilterPill';
import { PillsAfterPaint, RESET_PILLS } from '#/components/pills/PillsAfterPaint';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import { datePatch, dateRangeFromState } from '#/library/lists/dateRangeFilters';
import { PatientQuickFilterPopover } from '#/records/patients/filters/PatientQuickFilterPopover';
import { PatientLabelQuickFilter } from '#/records/patients/labels/PatientLabelQuickFilter';
import { TreatmentTypeQuickFilterPopover } from '#/records/services/filters/TreatmentTypeQuickFilterPopover';
import { useTreatmentTypeFilterOptions } from '#/records/services/filters/useTreatmentTypeFilterOptions';
import { doctorPillOption } from '#/records/team/doctorPillOption';
import { useDoctors } from '#/records/team/useDoctors';
import { TeethQuickFilterPill } from '#/records/teeth/chart/TeethQuickFilterPill';
import { DOCTOR_PREFIX, NO_DOCTOR_VALUE } from '#/records/treatments/filters/doctorPills';
import { TreatmentLabelsQuickFilter } from '#/records/treatments/labels/TreatmentLabelsQuickFilter';
import { EMPTY_TREATMENTS_FILTERS, type TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';
import { treatmentStatusPillGroup } from '#/records/treatments/status/treatmentStatusPills';
import { filtersFromSelection, selectionFromFilters, withList } from './treatmentsSelection';

/**
 * Depends on no props, so it is built once when the module loads.
 */
const statuses = treatmentStatusPillGroup();

/**
 * Memoisation holds only while both props keep their identity: an `onChange` written inline by the
 * parent would render the pills again at each keystroke of a search.
 */
type Props = { filters: TreatmentsFilters; onChange: (filters: TreatmentsFilters) => void };

/**
 * Shared by the wrapper and the full row, so that the pills don't change size or place when one
 * gives way to the other.
 */
const LOOK = { mode: 'scroll', size: 'xs', className: 'px-edge' } as const;

/** The row of pills that filter the clinic's treatments. Memoised: typing a search doesn't render it again. */
export const TreatmentsFilterPills = memo((props: Props) => (
  <PillsAfterPaint
    {...LOOK}
    selectedValues={selectionFromFilters(props.filters)}
    onSelectionChange={() => props.onChange(EMPTY_TREATMENTS_FILTERS)}
  >
    <AllPills {...props} />
  </PillsAfterPaint>
));

/**
 * A component of its own, so that the hooks that load doctors and services run only once
 * `PillsAfterPaint` mounts its children.
 */
function AllPills({ filters, onChange }: Props) {
  // The change handler needs this previous selection beside the next one, so that
  // `filtersFromSelection` can tell what was changed. The next values are made strings first, as
  // the pills may report other types.
  const selection = selectionFromFilters(filters);
  const doctors = useDoctors();
  // An absent filter becomes an empty list, which serves the options, the active state and the
  // popover alike.
  const serviceIds = filters.treatmentTypeIds ?? [];
  const services = useTreatmentTypeFilterOptions(serviceIds, { listName: 'treatments:service-filter' });
  return (
    <QuickActionPills
      {...LOOK}
      openOnHover
      accessibilityLabel="تصفية المعالجات"
      testID="treatment-filters"
      selectedValues={selection}
      onSelectionChange={(next) => onChange(filtersFromSelection(filters, selection, next.map(String)))}
      pills={[
        ...RESET_PILLS,
        statuses,
        {
          kind: 'group',
          label: 'الطبيب',
          icon: Stethoscope,
          hasClearItem: true,
          items: [
            ...doctors.map(({ id, userId, name }) =>
              doctorPillOption({ key: id, userId, textValue: name }, DOCTOR_PREFIX),
            ),
            { value: NO_DOCTOR_VALUE, label: 'بدون طبيب' },
          ],
        },
        {
          kind: 'custom',
          key: 'services',
          isActive: serviceIds.length > 0,
          // The popover's ids may include null, which the filter can't hold, so nulls are dropped:
          // a choice of one service and null stores the one service.
          render: (pill) => (
            <TreatmentTypeQuickFilterPopover
              {...pill}
              options={services}
              selectedIds={serviceIds}
              onChange={(ids) =>
                onChange(
                  withList(
                    filters,
                    'treatmentTypeIds',
                    ids.filter((id) => id !== null),
                  ),
                )
              }
            />
          ),
        },
        {
          kind: 'custom',
          key: 'dates',
          isActive: Boolean(filters.startDate || filters.endDate),
          // Start and end change in one patch laid over the other filters. Two separate calls
          // would each begin from the same old `filters`, and the second would undo the first. A
          // range with only one end set also marks the pill as active.
          render: (pill) => (
            <DateRangeQuickFilterPill
              {...pill}
              label="تاريخ البدء"
              value={dateRangeFromState(filters)}
              onChange={(range) => onChange({ ...filters, ...datePatch(range) })}
              testID="start-date-pill"
            />
          ),
        },
        {
          kind: 'custom',
          key: 'patients',
          isActive: Boolean(filters.patientProfileIds?.length),
          // `withList` puts the new ids into a copy of the filters under the given field name. For
          // the active state, an absent list and an empty one are the same: `Boolean(undefined)`
          // and `Boolean(0)` are both false.
          render: (pill) => (
            <PatientQuickFilterPopover
              {...pill}
              queryName="treatments:patient-filter"
              selectedIds={filters.patientProfileIds}
              onChange={(ids) => onChange(withList(filters, 'patientProfileIds', ids))}
            />
          ),
        },
        {
          kind: 'custom',
          key: 'teeth',
          isActive: Boolean(filters.involvedTeeth?.length),
          // Gets the filter as it is, possibly undefined, whereas the two label pills below fall
          // back to an empty list.
          render: (pill) => (
            <TeethQuickFilterPill
              {...pill}
              value={filters.involvedTeeth}
              onChange={(teeth) => onChange(withList(filters, 'involvedTeeth', teeth))}
            />
          ),
        },
        {
          kind: 'custom',
          key: 'treatment-labels',
          isActive: Boolean(filters.treatmentLabelIds?.length),
          // Labels of the treatment itself; those of its patient are a separate field with a pill
          // of its own, so both can be set at once.
          render: (pill) => (
            <TreatmentLabelsQuickFilter
              {...pill}
              selectedIds={filters.treatmentLabelIds ?? []}
              onChange={(ids) => onChange(withList(filters, 'treatmentLabelIds', ids))}
            />
          ),
        },
        {
          kind: 'custom',
          key: 'patient-labels',
          isActive: Boolean(filters.patientLabelIds?.length),
          render: (pill) => (
            <PatientLabelQuickFilter
              {...pill}
              selectedIds={filters.patientLabelIds ?? []}
              onChange={(ids) => onChange(withList(filters, 'patientLabelIds', ids))}
            />
          ),
        },
      ]}
    />
  );
}
