/*
 * Puts the filters of the patient list into one menu with ticks. `menuKeysOf` turns the selected
 * filters into the keys of the ticked entries, and a chosen key goes back through `applyMenuKey`
 * into new filters. The custom age is the exception: it changes no filter itself but opens the
 * dialog for a range. The selection belongs to the caller; the menu keeps just whether it is open.
 */
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark';
import ListFilter from 'lucide-react-native/icons/list-filter';
import SlidersHorizontal from 'lucide-react-native/icons/sliders-horizontal';
import { View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { ArchiveIcon } from '#/components/icons';
import { AgeGroupsIcon } from '#/components/icons/AgeGroupsIcon';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { useOpenState } from '#/components/layers/useOpenState';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { DoctorFace } from '#/records/team/DoctorFace';
import { mergeClasses } from '#/utils/mergeClasses';
import {
  CUSTOM_AGE_LABEL,
  type FilterChoice,
  GENDER_CHOICES,
  type PatientFilterControlsProps,
  PERIOD_CHOICES,
  useAgeBandChoices,
  useFlagChoices,
} from './filterChoices';
import { ANY_AGE, applyMenuKey, CUSTOM_AGE, MEMBER_PREFIX, menuKeysOf, UNSET_AGE } from './filterKeys';

/** The filters for a mouse: one menu, which stays open while entries are ticked. */
export function PatientFilterMenu({
  selectedFilters,
  setSelectedFilters,
  doctors,
  openAgeRange,
}: PatientFilterControlsProps) {
  const { isOpen, open, close } = useOpenState({});
  const flags = useFlagChoices();
  const ageBands = useAgeBandChoices();
  // Keys rather than filters, because an entry can stand for the lack of a filter: `{ clear: true
  // }` ticks `clear`, `gender.all` and `age.any`.
  const ticked = menuKeysOf(selectedFilters);
  // The update is a function of the current filters, so two ticks in quick succession build on
  // each other instead of both starting from what was last drawn.
  const choose = (key: string) => {
    // `closeOnSelect` is false, so the two entries that end the choosing have to close the menu
    // themselves.
    if (key === 'clear' || key === CUSTOM_AGE) close();
    // The filters stay untouched here: a range is known only once the dialog is submitted, and
    // cancelling it must leave everything as it was.
    if (key === CUSTOM_AGE) openAgeRange();
    else setSelectedFilters((current) => applyMenuKey(current, key));
  };
  return (
    <ResponsiveMenu
      label="تصفية المرضى"
      placement="bottom right"
      closeOnSelect={false}
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      onAction={choose}
      trigger={(props) => (
        <IconButton
          {...props}
          icon={ListFilter}
          label="تصفية المرضى"
          className={mergeClasses('size-9', !selectedFilters.clear && 'bg-primary-100 web:hover:bg-primary-200')}
          testID="patient-filter-trigger"
        />
      )}
    >
      {({ Item, Icon, Label, Separator, Section }) => {
        // Draws an entry from its key, label and icon. The key serves three ends: it is what
        // `choose` receives, what is looked up in `ticked`, and part of the test id. An entry
        // without an icon gets an empty box of the same size, so that the labels stay in line.
        const draw = ({ key, label, icon }: FilterChoice) => (
          <Item key={key} isChecked={ticked.includes(key)} textValue={label} testID={`patient-filter-${key}`}>
            {icon ? <Icon as={icon} /> : <View className="size-5" />}
            <Label>{label}</Label>
          </Item>
        );
        // Entries that `draw` can't express are written out: `clear` has no icon or gap, doctors
        // have a face, and the unset age has a label longer than its `textValue`. Doctors' keys
        // carry `MEMBER_PREFIX`, which tells their ids apart from the fixed keys, and ticks are
        // looked up with the same prefix. With no doctors their section is left out, title and
        // all.
        return (
          <>
            <Item key="clear" isChecked={ticked.includes('clear')} textValue="الكل" testID="patient-filter-clear">
              <Label>الكل</Label>
            </Item>
            <Separator />
            <View className="flex-row">
              <View>
                <Section title="الحالة">
                  {flags.map(draw)}
                  {draw({ key: 'archived', label: 'مؤرشفين', icon: ArchiveIcon })}
                </Section>
                <Section title="المواعيد">
                  {PERIOD_CHOICES.map((period) => draw({ ...period, icon: CalendarDays }))}
                </Section>
                {doctors.length > 0 && (
                  <Section title="الأطباء">
                    {doctors.map(({ id, userId, name }) => (
                      <Item key={MEMBER_PREFIX + id} isChecked={ticked.includes(MEMBER_PREFIX + id)} textValue={name}>
                        <DoctorFace userId={userId} name={name} />
                        <SensitiveText className="shrink text-sm">{name}</SensitiveText>
                      </Item>
                    ))}
                  </Section>
                )}
              </View>
              <View>
                <Section title="الجنس">{GENDER_CHOICES.map(draw)}</Section>
                <Section title="العمر">
                  {draw({ key: ANY_AGE, label: 'دون تصفية العمر', icon: AgeGroupsIcon })}
                  {ageBands.map(draw)}
                  <Item key={UNSET_AGE} isChecked={ticked.includes(UNSET_AGE)} textValue="غير محدد">
                    <Icon as={CircleQuestionMark} />
                    <Label>غير محدد (تاريخ الميلاد)</Label>
                  </Item>
                  {draw({ key: CUSTOM_AGE, label: CUSTOM_AGE_LABEL, icon: SlidersHorizontal })}
                </Section>
              </View>
            </View>
          </>
        );
      }}
    </ResponsiveMenu>
  );
}
