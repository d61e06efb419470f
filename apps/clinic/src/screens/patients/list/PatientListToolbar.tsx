/*
 * Draws the top of the patients' list: a heading, a row with the search and the buttons, then the
 * filters and the summary that comes as children. The search text and the filters belong to the
 * caller; they arrive as props, and changes go back through onSearch and setSelectedFilters. On
 * touch the label filter stands beside the search and the other filters are pills. Otherwise both
 * sit at the end of the summary row, and a button for adding a patient joins the search.
 */
import Plus from 'lucide-react-native/icons/plus';
import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { ButtonIcon } from '#/components/Button';
import { useSearchField } from '#/components/lists/useSearchField';
import { usePreferredSide } from '#/components/panels/TwoPanelProvider';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { ScreenHeader } from '#/components/ScreenHeader';
import { SearchField } from '#/components/SearchField';
import { Text } from '#/components/Text';
import { useIsMobile, useIsTouch } from '#/components/viewport';
import { changeFilters } from '#/records/patients/list/patientFilters';
import { usePatientListRights } from '#/records/patients/list/usePatientListRights';
import { ADD_PATIENT_LABEL, ADD_PATIENTS } from '#/records/patients/patientAbilities';
import { useDoctors } from '#/records/team/useDoctors';
import { mergeClasses } from '#/utils/mergeClasses';
import type { PatientFilterControlsProps } from '../filters/filterChoices';
import { PatientFilterMenu } from '../filters/PatientFilterMenu';
import { PatientFilterPills } from '../filters/PatientFilterPills';
import { PatientLabelFilterDialog } from '../filters/PatientLabelFilterDialog';
import { PatientOptionsButton } from './PatientOptionsButton';

/**
 * The doctors are left out of the caller's props because the toolbar loads them itself.
 */
type Props = Omit<PatientFilterControlsProps, 'doctors'> & {
  searchTerm: string;
  onSearch: (text: string) => void;
  onAdd: () => void;
  options: ComponentProps<typeof PatientOptionsButton>['menu'];
  isLoading: boolean;
  /** Whether there is nothing to search and to filter. */
  isEmpty: boolean;
  /** Within a panel that has a title of its own. */
  embedded: boolean;
  /** The number of patients, and the menu of their order. */
  children?: ReactNode;
};

/**
 * Both summary rows start from these classes and add their own end padding: pe-1 on touch, pe-3
 * otherwise.
 */
const summaryLook = 'min-h-9 flex-row items-center justify-between gap-1 ps-4';

/** The search over the patients, the filters, and beside them what else can be done with the list. */
export function PatientListToolbar({
  searchTerm,
  onSearch,
  onAdd,
  options,
  isLoading,
  isEmpty,
  embedded,
  children,
  ...filters
}: Props) {
  const isTouch = useIsTouch();
  // Asked apart from isTouch, since the two decide different things: this one the visible header
  // and the top padding, isTouch the place of the controls. When just isTouch holds, the hidden
  // heading therefore goes together with the pills.
  const isMobile = useIsMobile();
  // The page's title is then the patient's name.
  const isPatientShown = usePreferredSide() === 'main';
  const { usableFilters } = usePatientListRights();
  // The pills and the menu take the same set, so a filter that is added to the props reaches both
  // layouts.
  const controls = { ...filters, doctors: useDoctors() };
  const { selectedFilters, setSelectedFilters } = filters;
  const search = useSearchField();
  // Built once and placed by one of the two layouts below. Without the right to filter by labels,
  // or with nothing to filter, no dialog is created. The change is merged through the updater
  // form, so it builds on the filters as they are at that moment and not as they were when this
  // was rendered.
  const labelFilter = usableFilters.labelIds && !isEmpty && (
    <PatientLabelFilterDialog
      selectedIds={selectedFilters.labelIds ?? []}
      onChange={(labelIds) => setSelectedFilters((current) => changeFilters(current, { labelIds }))}
    />
  );

  return (
    <>
      {isMobile ? (
        !embedded && <ScreenHeader title="المرضى" onBack={null} />
      ) : (
        <Text role="heading" aria-level={isPatientShown ? 2 : 1} className="sr-only">
          المرضى
        </Text>
      )}
      <View className={mergeClasses('flex-row items-center gap-1 px-4 pb-2', !isMobile && 'pt-3')}>
        <SearchField
          ref={search}
          value={searchTerm}
          onChangeText={onSearch}
          isDisabled={isEmpty}
          testID="patient-search"
        />
        {isTouch && labelFilter}
        {!isTouch && (
          <ProtectedButton
            ability={ADD_PATIENTS}
            part="first"
            size="sm"
            aria-label={ADD_PATIENT_LABEL}
            onPress={onAdd}
            className="ms-1"
            testID="add-patient-button"
          >
            <ButtonIcon as={Plus} />
          </ProtectedButton>
        )}
        <PatientOptionsButton menu={options} filters={selectedFilters} searchTerm={searchTerm} />
      </View>
      {isTouch && !isEmpty && <PatientFilterPills {...controls} isLoading={isLoading} />}
      {isTouch ? (
        children && <View className={mergeClasses(summaryLook, 'pe-1')}>{children}</View>
      ) : (
        // Not beside the search: the panel is so narrow that a name would not fit in it.
        <View className={mergeClasses(summaryLook, 'pe-3')}>
          <View className="min-w-0 flex-1 flex-row items-center justify-between gap-2">{children}</View>
          {!isEmpty && <PatientFilterMenu {...controls} />}
          {labelFilter}
        </View>
      )}
    </>
  );
}
