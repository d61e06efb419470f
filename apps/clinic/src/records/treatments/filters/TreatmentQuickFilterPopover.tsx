/*
 * Offers a patient's treatments in a searchable select, opened from a pill that shows the current
 * choice. The exported component wraps the pill in a boundary, since the pill's hooks can suspend
 * while the clinic's numbering system loads. useTreatmentOptions turns the queried rows into keys
 * and texts, and the pill uses those both for the list and for its own label. The selection
 * belongs to the parent: the pill receives selectedId and reports changes through onChange.
 */
import ClipboardPlus from 'lucide-react-native/icons/clipboard-plus';
import { useMemo } from 'react';
import type { ButtonSize } from '#/components/Button';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { Select } from '#/components/pickers/Select';
import { useChosenText } from '#/components/pills/filterOptions';
import { QuickFilterTrigger } from '#/components/pills/QuickFilterTrigger';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { parseJsonArray } from '#/library/data/dbHelpers';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { useOrganization } from '#/library/user/organizationContext';
import type { ToothId } from '#/records/teeth/toothIds';
import { formatToothIds } from '#/records/teeth/toothNumbers';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { createBuildTreatmentFilterOptionsQuery } from './createBuildTreatmentFilterOptionsQuery';

type Props = {
  patientProfileId: string;
  /** Offers only treatments of these services. */
  treatmentTypeIds?: readonly string[];
  /**
   * Null stands for all treatments, as it does in onChange.
   */
  selectedId: string | null;
  onChange: (treatmentId: string | null) => void;
  size?: ButtonSize;
  isDisabled?: boolean;
  testID?: string;
};

/**
 * Its null key equals selectedId when no treatment is chosen, and picking it passes null to
 * onChange, which clears the filter.
 */
const ALL = { key: null, textValue: 'كل المعالجات' };

/** A pill that filters by one of a patient's treatments. */
export const TreatmentQuickFilterPopover = (props: Props) => (
  <ThemedSuspenseAndErrorBoundary fallbackLoading={null}>
    <TreatmentPill {...props} />
  </ThemedSuspenseAndErrorBoundary>
);

/**
 * The remaining props are the patient and the services, which decide the options.
 */
function TreatmentPill({ selectedId, onChange, size, isDisabled, testID, ...asked }: Props) {
  const treatments = useTreatmentOptions(asked);
  // The label is looked up among the options, without the entry for all treatments. While nothing
  // is chosen, the empty list leaves the pill inactive, and its text is then not marked as
  // sensitive.
  const chosen = useChosenText('المعالجة', selectedId === null ? [] : [selectedId], { items: treatments });
  return (
    <Select
      label="تصفية حسب المعالجة"
      searchPlaceholder="بحث في المعالجات"
      items={[ALL, ...treatments]}
      selectedKey={{ key: selectedId }}
      onSelectionChange={(item) => onChange(item?.key ?? null)}
      textComponent={SensitiveText}
      disabled={isDisabled}
      testID={testID}
      renderTrigger={({ disabled, ...trigger }) => (
        <QuickFilterTrigger
          {...trigger}
          icon={ClipboardPlus}
          {...chosen}
          isSensitive={chosen.isActive}
          isDisabled={disabled}
          size={size}
          testID={testID}
        />
      )}
    />
  );
}

/** The patient's treatments as options, named by service, teeth and date. */
const useTreatmentOptions = ({
  patientProfileId,
  treatmentTypeIds,
}: Pick<Props, 'patientProfileId' | 'treatmentTypeIds'>) => {
  const { organizationId } = useOrganization();
  const { numberFormatter, listFormatterOf } = useLocale();
  const shortDate = useShortDate();
  const numberingSystem = useToothNumberingSystem();
  // Joined into a string because useMemo compares by identity: a caller that passes a new array
  // with the same ids on every render would otherwise rebuild the query each time. The memo splits
  // it again, so ids must not contain commas. A missing or empty list becomes an empty array,
  // which the query treats as all services.
  const services = treatmentTypeIds?.join();
  const { data } = useLiveQuery(
    useMemo(
      () =>
        createBuildTreatmentFilterOptionsQuery({
          organizationId,
          patientProfileId,
          treatmentTypeIds: services ? services.split(',') : [],
        }),
      [organizationId, patientProfileId, services],
    ),
    'treatments:filter',
  );
  // Until the query has data, the list is empty and the select offers the entry for all treatments
  // alone.
  return (data ?? []).map(({ key, treatment_type_name, tooth_ids, starts_at }) => {
    // The query returns the teeth as JSON text, such as ["Tooth36"], which is parsed before
    // formatting.
    const teeth = formatToothIds({
      value: parseJsonArray<ToothId>(tooth_ids),
      numberingSystem,
      numberFormatter,
      listFormatter: listFormatterOf('conjunction'),
    });
    // Stays empty without a start date. Empty parts are filtered out below, so no separator is
    // left dangling.
    const day = starts_at && shortDate(starts_at);
    return { key, textValue: [treatment_type_name || 'معالجة بدون اسم', teeth, day].filter(Boolean).join(' · ') };
  });
};
