import { ScrollView, View } from 'react-native';
import { ButtonIcon, ButtonText } from '../../../components/Button';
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
          <ActionButton {...action} className="rounded-e-none" />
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
  className,
}: TreatmentAction & { className?: string }) => (
  <ProtectedButton
    ability={ability}
    effect={id === 'delete' ? 'hide' : undefined}
    size="sm"
    variant={isMain ? 'solid' : 'outline'}
    action={actionType}
    isDisabled={isDisabled}
    className={className}
    testID={`treatment-action-${id}`}
    onPress={onPress}
  >
    <View className={iconWrapperClassName}>
      <ButtonIcon as={icon} />
    </View>
    <ButtonText>{label}</ButtonText>
  </ProtectedButton>
);
