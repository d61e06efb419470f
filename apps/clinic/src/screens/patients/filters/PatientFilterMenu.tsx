import CalendarDays from 'lucide-react-native/icons/calendar-days';
import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark';
import ListFilter from 'lucide-react-native/icons/list-filter';
import { IconButton } from '../../../components/IconButton';
import { ArchiveIcon } from '../../../components/icons';
import { ResponsiveMenu } from '../../../components/layers/ResponsiveMenu';
import { useOpenState } from '../../../components/layers/useOpenState';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { mergeClasses } from '../../../utils/mergeClasses';
import { DoctorFace } from './DoctorFace';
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

/** The filters for a mouse: one menu, open while one ticks. */
export function PatientFilterMenu({
  selectedFilters,
  setSelectedFilters,
  doctors,
  openAgeRange,
}: PatientFilterControlsProps) {
  const { isOpen, open, close } = useOpenState({});
  const flags = useFlagChoices();
  const ageBands = useAgeBandChoices();
  const ticked = menuKeysOf(selectedFilters);
  const choose = (key: string) => {
    if (key === 'clear' || key === CUSTOM_AGE) close();
    if (key === CUSTOM_AGE) openAgeRange();
    else setSelectedFilters((current) => applyMenuKey(current, key));
  };
  return (
    <ResponsiveMenu
      label="تصفية المرضى"
      placement="bottom left"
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
      {({ Item, Icon, Label, Separator }) => {
        const draw = ({ key, label, icon }: FilterChoice) => (
          <Item key={key} isChecked={ticked.includes(key)} textValue={label} testID={`patient-filter-${key}`}>
            {icon && <Icon as={icon} />}
            <Label>{label}</Label>
          </Item>
        );
        return (
          <>
            {draw({ key: 'clear', label: 'الكل' })}
            {flags.length > 0 && <Separator />}
            {flags.map(draw)}
            <Separator />
            {PERIOD_CHOICES.map((period) => draw({ ...period, label: `مواعيد ${period.label}`, icon: CalendarDays }))}
            <Separator />
            {draw({ key: 'archived', label: 'مؤرشفين', icon: ArchiveIcon })}
            {doctors.length > 0 && <Separator />}
            {doctors.map(({ id, name }) => (
              <Item key={MEMBER_PREFIX + id} isChecked={ticked.includes(MEMBER_PREFIX + id)} textValue={name}>
                <DoctorFace name={name} />
                <SensitiveText className="shrink text-sm">{name}</SensitiveText>
              </Item>
            ))}
            <Separator />
            {GENDER_CHOICES.map(draw)}
            <Separator />
            {draw({ key: ANY_AGE, label: 'دون تصفية العمر' })}
            {ageBands.map(draw)}
            <Item key={UNSET_AGE} isChecked={ticked.includes(UNSET_AGE)} textValue="غير محدد">
              <Icon as={CircleQuestionMark} />
              <Label>غير محدد (تاريخ الميلاد)</Label>
            </Item>
            {draw({ key: CUSTOM_AGE, label: CUSTOM_AGE_LABEL })}
          </>
        );
      }}
    </ResponsiveMenu>
  );
}
