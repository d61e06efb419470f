/*
 * Offers the filters of the patient list as pills, some of them single and some grouped.
 * `pillKeysOf` turns the selected filters into the values shown as selected; the row reports its
 * whole new selection, which `pressPills` compares with the filters drawn to make the update. A
 * press on the custom age opens the dialog for a range instead. The labels come from the same
 * choices as in the menu, but the keys differ in part: doctors go by their bare id, and archived
 * is one of two statuses.
 */
import Archive from 'lucide-react-native/icons/archive';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark';
import Stethoscope from 'lucide-react-native/icons/stethoscope';
import VenusAndMars from 'lucide-react-native/icons/venus-and-mars';
import { AgeGroupsIcon } from '#/components/icons/AgeGroupsIcon';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import type { QuickActionPillGroupItem } from '#/components/pills/QuickActionPills.types';
import { doctorPillOption } from '#/records/team/doctorPillOption';
import {
  CUSTOM_AGE_LABEL,
  type FilterChoice,
  GENDER_CHOICES,
  type PatientFilterControlsProps,
  PERIOD_CHOICES,
  useAgeBandChoices,
  useFlagChoices,
} from './filterChoices';
import {
  ACTIVE_STATUS,
  ANY_AGE,
  ANY_GENDER,
  ARCHIVED_STATUS,
  asksForAgeRange,
  CUSTOM_AGE,
  pillKeysOf,
  pressPills,
  UNSET_AGE,
} from './filterKeys';

const item = ({ key, label, icon }: FilterChoice): QuickActionPillGroupItem => ({ value: key, label, icon });
/**
 * Marks the last entry on a copy, as the items passed in are read-only. An empty list stays empty,
 * so without usable flags no stray divider is drawn.
 */
const endWithDivider = <Item extends object>(items: readonly Item[]) =>
  items.map((entry, index) => (index === items.length - 1 ? { ...entry, isFollowedByDivider: true } : entry));

/**
 * Not filtering by gender is itself an entry and the default of its group, set apart by a divider.
 */
const GENDERS = GENDER_CHOICES.map((choice) =>
  choice.key === ANY_GENDER ? { ...item(choice), isDefault: true, isFollowedByDivider: true } : item(choice),
);
/**
 * Choosing the default status takes the archived filter away: `{ archived: true }` becomes `{
 * clear: true }`.
 */
const STATUSES = [
  { value: ACTIVE_STATUS, label: 'غير مؤرشفين', isDefault: true },
  { value: ARCHIVED_STATUS, label: 'مؤرشفين' },
];

/** The filters for fingers: a row of pills under the search. */
export function PatientFilterPills({
  selectedFilters,
  setSelectedFilters,
  doctors,
  openAgeRange,
  isLoading,
}: PatientFilterControlsProps & { isLoading: boolean }) {
  const doctorItems = doctors.map(({ id, userId, name }) => doctorPillOption({ key: id, userId, textValue: name }));
  const flags = endWithDivider(useFlagChoices().map(item));
  // The hook for the age bands is called inside this array, which is fine as long as the array is
  // built on every render without a condition.
  const ages: readonly QuickActionPillGroupItem[] = [
    { value: ANY_AGE, label: 'دون تصفية العمر', isDefault: true, isFollowedByDivider: true },
    ...endWithDivider(useAgeBandChoices().map(item)),
    { value: UNSET_AGE, label: 'العمر غير محدد', icon: CircleQuestionMark, isFollowedByDivider: true },
    { value: CUSTOM_AGE, label: CUSTOM_AGE_LABEL },
  ];
  return (
    <QuickActionPills
      mode="scroll"
      size="xs"
      accessibilityLabel="تصفية المرضى"
      testID="patient-filters"
      className="px-4"
      isLoading={isLoading}
      selectedValues={pillKeysOf(selectedFilters)}
      onSelectionChange={(values) => {
        // These are all the selected values after the press, not the one pressed.
        const next = values.map(String);
        // `asksForAgeRange` has to come first. It also holds when the custom age was already
        // selected and the press took it out of `next`: that reopens the dialog and leaves the
        // range in place. In the other case `pressPills` returns a function, which is applied to
        // the filters current by then.
        if (asksForAgeRange(selectedFilters, next)) openAgeRange();
        else setSelectedFilters(pressPills(selectedFilters, next));
      }}
      pills={[
        { value: 'clear', label: 'الكل', isFollowedByDivider: true },
        ...flags,
        { kind: 'group', label: 'المواعيد', icon: CalendarDays, hasClearItem: true, items: PERIOD_CHOICES.map(item) },
        ...(doctors.length > 0
          ? ([{ kind: 'group', label: 'الأطباء', icon: Stethoscope, hasClearItem: true, items: doctorItems }] as const)
          : []),
        { kind: 'group', label: 'الجنس', icon: VenusAndMars, items: GENDERS },
        { kind: 'group', label: 'العمر', icon: AgeGroupsIcon, items: ages },
        { kind: 'group', label: 'الحالة', icon: Archive, items: STATUSES },
      ]}
    />
  );
}
