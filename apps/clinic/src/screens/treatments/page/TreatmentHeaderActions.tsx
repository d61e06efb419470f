import { ScrollView, View } from 'react-native';
import { ButtonIcon, type ButtonProps, ButtonText } from '../../../components/Button';
import { ProtectedButton } from '../../../components/permissions/ProtectedButton';
import { useIsTouch } from '../../../components/viewport';
import { BookOnCalendarSegment } from '../../../records/appointments/patientAppointments/BookOnCalendarSegment';
import type { TreatmentAction } from './useTreatmentActions';

/** All that one can do with a treatment, in one line that is pushed sideways where it is too long. */
export const TreatmentHeaderActions = ({ actions }: { actions: readonly TreatmentAction[] }) => (
  <ScrollView
    horizontal
    testID="treatment-header-actions"
    showsHorizontalScrollIndicator={!useIsTouch()}
    keyboardShouldPersistTaps="handled"
    className="max-w-full grow-0"
    contentContainerClassName="flex-row items-center gap-2 px-4 py-1"
  >
    {actions.map((action) =>
      action.onBookOnCalendar ? (
        <View key={action.id} className="flex-row" testID="treatment-new-appointment-split">
          <ActionButton {...action} part="first" />
          <BookOnCalendarSegment action={action.actionType} onPress={action.onBookOnCalendar} />
        </View>
      ) : (
        <ActionButton key={action.id} {...action} />
      ),
    )}
  </ScrollView>
);

const ActionButton = ({
  id,
  label,
  icon,
  iconWrapperClassName,
  actionType,
  isMain,
  isDisabled,
  ability,
  onPress,
  part,
}: TreatmentAction & Pick<ButtonProps, 'part'>) => (
  <ProtectedButton
    ability={ability}
    effect={id === 'delete' ? 'hide' : undefined}
    size="sm"
    variant={isMain ? 'solid' : 'outline'}
    action={actionType}
    isDisabled={isDisabled}
    part={part}
    testID={`treatment-action-${id}`}
    onPress={onPress}
  >
    <View className={iconWrapperClassName}>
      <ButtonIcon as={icon} />
    </View>
    <ButtonText>{label}</ButtonText>
  </ProtectedButton>
);
