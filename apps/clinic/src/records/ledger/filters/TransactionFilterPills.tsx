/*
 * Renders the filters of a list of transactions as a row of pills and turns each choice into new
 * filters for the caller. The filters live in `state` and no copy is kept here, so a choice shows
 * once the caller passes the changed filters back. Choices in the plain groups arrive as selected
 * values, which `stateFromSelection` converts, while the pills with popovers of their own send a
 * patch. Both ways end in `change`, which tracks the use and then calls `onChange`. Whether a pill
 * is offered depends on the visibility of its field and, for some, on the member's abilities or
 * the number of options.
 */
import { type ComponentProps, memo } from 'react';
import { DateRangeQuickFilterPill } from '#/components/pills/DateRangeQuickFilterPill';
import { filterGroup } from '#/components/pills/filterGroup';
import { PillsAfterPaint, RESET_PILLS } from '#/components/pills/PillsAfterPaint';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import { datePatch, dateRangeFromState } from '#/library/lists/dateRangeFilters';
import { DATE_RANGE_FILTERS } from '#/library/lists/usage/filterFields';
import { useListFilterTracking } from '#/library/lists/usage/useListFilterTracking';
import { useCan } from '#/library/permissions/useCan';
import { PatientQuickFilterPopover } from '#/records/patients/filters/PatientQuickFilterPopover';
import { TreatmentTypeQuickFilterPopover } from '#/records/services/filters/TreatmentTypeQuickFilterPopover';
import { useTreatmentTypeFilterOptions } from '#/records/services/filters/useTreatmentTypeFilterOptions';
import { TreatmentQuickFilterPopover } from '#/records/treatments/filters/TreatmentQuickFilterPopover';
import { treatmentStatusPillGroup } from '#/records/treatments/status/treatmentStatusPills';
import {
  applyTransactionFilterPatch,
  idsFromPicker,
  isFieldVisible,
  resetTransactionFilters,
  selectionFromState,
  singlePatientId,
  stateFromSelection,
  TRANSACTION_TYPE_LABELS,
  type TransactionFilterField,
  type TransactionFilters,
  type TransactionType,
  TYPE_PREFIX,
} from '../transactionFilters';
import { useBeneficiaryItems, useCategoryItems, useWalletItems } from './useTransactionFilterItems';

/** Income and expenses first, then the less usual types. */
const TYPES_IN_ORDER: readonly TransactionType[] = ['income', 'expense', 'credit', 'balance', 'transfer'];

type Props = Pick<ComponentProps<typeof PillsAfterPaint>, 'isListRead'> & {
  state: TransactionFilters;
  /**
   * Gets the complete next filters, not just the part that changed.
   */
  onChange: (filters: TransactionFilters) => void;
  /**
   * These go into the conversions between filters and selected values and into the reset, as well
   * as into the check for each pill. All of them must get the same list to agree on what is
   * hidden.
   */
  hiddenFields?: readonly TransactionFilterField[];
  hiddenTransactionTypes?: readonly TransactionType[];
  dateLabel?: string;
  /** The list's name in usage events. */
  trackAs: string;
  /**
   * Also the start of the popovers' own test ids: `pills` gives `pills-dates`.
   */
  testID: string;
  wrapperClassName?: string;
  className?: string;
};

/** The filters of a list of money, in one row. They are rendered after the list, which must not wait for them. */
export const TransactionFilterPills = memo(({ isListRead, ...props }: Props) => {
  // These are read from `props`, not taken out of it, so `AllPills` receives them too; only
  // `isListRead` is held back from it.
  const { state, onChange, hiddenFields, wrapperClassName, className } = props;
  // Any change of selection reported by this outer component is handled as a reset, whatever
  // values it carries. It goes straight to `onChange`, not through `change` in `AllPills`.
  return (
    <PillsAfterPaint
      isListRead={isListRead}
      mode="scroll"
      size="xs"
      className={className}
      wrapperClassName={wrapperClassName}
      selectedValues={selectionFromState(state, hiddenFields)}
      onSelectionChange={() => onChange(resetTransactionFilters(state, hiddenFields))}
    >
      <AllPills {...props} />
    </PillsAfterPaint>
  );
});

type Pill = ComponentProps<typeof QuickActionPills>['pills'][number];

/**
 * Gives a list of one or none to spread into the row, so a pill that isn't offered leaves no gap.
 * The pill is an argument and is therefore built either way; its condition can't guard the code
 * that builds it.
 */
const when = (isOffered: boolean, pill: Pill) => (isOffered ? [pill] : []);

/**
 * Depends on no props, so one group made at load serves every render.
 */
const statuses = treatmentStatusPillGroup();

function AllPills({
  state,
  onChange,
  hiddenFields = [],
  hiddenTransactionTypes = [],
  dateLabel,
  trackAs,
  testID,
  wrapperClassName,
  className,
}: Omit<Props, 'isListRead'>) {
  const track = useListFilterTracking(trackAs, DATE_RANGE_FILTERS);
  const change = (next: TransactionFilters) => {
    track(state, next);
    onChange(next);
  };
  // Each patch starts from the `state` of this render. Of two patches sent before the next render,
  // the second would not contain the first.
  const patch = (part: Partial<TransactionFilters>) => change(applyTransactionFilterPatch(state, part));

  // A missing ability takes away a pill or a type from the menu, but leaves `state` as it is.
  const seesCategories = useCan({ on: 'expense_categories', action: 'read' }).ok;
  const seesMembers = useCan({ on: 'team_members', action: 'read' }).ok;
  const seesServices = useCan({ on: 'treatment_types', action: 'view' }).ok;
  const seesPatients = useCan({ on: 'patients', action: 'view' }).ok;
  const seesTransfers = useCan({ on: 'wallet_transfers', action: 'read' }).ok;
  const seesCorrections = useCan({ on: 'wallet_balancing', action: 'read' }).ok;
  // Left out of the type menu together with `hiddenTransactionTypes`. A member who may not read
  // transfers, with nothing else hidden, is offered income, expense, credit and balance, in that
  // order.
  const unseenTypes = [...(seesTransfers ? [] : ['transfer']), ...(seesCorrections ? [] : ['balance'])];

  // These hooks run even if their pill isn't offered, because React needs the same hooks in the
  // same order in each render.
  const categories = useCategoryItems();
  // Beneficiaries and wallets get a pill from two entries on, since a single one leaves nothing to
  // choose between.
  const beneficiaries = useBeneficiaryItems();
  const wallets = useWalletItems(state.walletKeys ?? []);
  const serviceIds = state.treatmentTypeIds ?? [];
  const services = useTreatmentTypeFilterOptions(serviceIds, { listName: `${trackAs}:service-filter` });
  // The treatment pill lists the treatments of one patient, so it is left out when this is null.
  const patientId = singlePatientId(state);

  // The selection before a change. `stateFromSelection` gets it beside the new values, made with
  // the same hidden fields, so that the two differ only by what the user did.
  const selection = selectionFromState(state, hiddenFields);
  // `isAllowed` stays true for fields without a check of their own here, such as the dates and the
  // treatment statuses.
  const has = (field: TransactionFilterField, isAllowed = true) =>
    isAllowed && isFieldVisible(field, state, hiddenFields);

  return (
    <QuickActionPills
      mode="scroll"
      size="xs"
      openOnHover
      accessibilityLabel="تصفية المعاملات"
      testID={testID}
      className={className}
      wrapperClassName={wrapperClassName}
      selectedValues={selection}
      onSelectionChange={(next) => change(stateFromSelection(state, selection, next.map(String), hiddenFields))}
      pills={[
        ...RESET_PILLS,
        ...when(has('dates'), {
          kind: 'custom',
          key: 'dates',
          isActive: Boolean(state.startDate || state.endDate),
          // The range is sent as one patch, so the caller gets both ends of it in a single call.
          render: (look) => (
            <DateRangeQuickFilterPill
              {...look}
              label={dateLabel}
              value={dateRangeFromState(state)}
              onChange={(range) => patch(datePatch(range))}
              testID={`${testID}-dates`}
            />
          ),
        }),
        ...when(
          has('transactionTypes'),
          filterGroup(
            'النوع',
            TYPES_IN_ORDER.filter((type) => !hiddenTransactionTypes.includes(type) && !unseenTypes.includes(type)).map(
              (type) => ({ value: TYPE_PREFIX + type, label: TRANSACTION_TYPE_LABELS[type] }),
            ),
          ),
        ),
        ...when(has('walletKeys') && wallets.length > 1, filterGroup('المحفظة', wallets)),
        ...when(has('expenseCategoryIds', seesCategories), filterGroup('فئة النفقة', categories)),
        ...when(has('patientProfileIds', seesPatients), {
          kind: 'custom',
          key: 'patients',
          isActive: Boolean(state.patientProfileIds?.length),
          render: (look) => (
            <PatientQuickFilterPopover
              {...look}
              queryName={`${trackAs}:patient-filter`}
              selectedIds={state.patientProfileIds}
              onChange={(ids) => patch({ patientProfileIds: idsFromPicker(ids) })}
              testIDPrefix={`${testID}-patients`}
            />
          ),
        }),
        ...when(has('treatmentId') && patientId !== null, {
          kind: 'custom',
          key: 'treatment',
          isActive: state.treatmentId !== null,
          // The fallback for `patientId` only satisfies the type, as the pill isn't offered
          // without a patient. The chosen services are passed on to the popover too.
          render: ({ size }) => (
            <TreatmentQuickFilterPopover
              size={size}
              patientProfileId={patientId ?? ''}
              treatmentTypeIds={serviceIds}
              selectedId={state.treatmentId}
              onChange={(treatmentId) => patch({ treatmentId })}
              testID={`${testID}-treatment`}
            />
          ),
        }),
        ...when(has('treatmentTypeIds', seesServices), {
          kind: 'custom',
          key: 'services',
          isActive: serviceIds.length > 0,
          // Null entries are dropped before the patch is made: a choice of `crown` and null passes
          // on `crown` alone.
          render: (look) => (
            <TreatmentTypeQuickFilterPopover
              {...look}
              options={services}
              selectedIds={serviceIds}
              onChange={(ids) => patch({ treatmentTypeIds: idsFromPicker(ids.filter((id) => id !== null)) })}
              testIDPrefix={`${testID}-services`}
            />
          ),
        }),
        ...when(has('treatmentStatuses'), statuses),
        ...when(
          has('beneficiaryMemberIds', seesMembers) && beneficiaries.length > 1,
          filterGroup('المستفيد', beneficiaries),
        ),
      ]}
    />
  );
}
