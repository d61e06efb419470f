/*
 * Draws the treatment's actions as a row of permission-checked buttons, in the order in which they
 * are given. An action that can also be booked on the calendar becomes a split button: its own
 * button forms the first part and a calendar segment joins it. Both parts take the same action
 * type, so that they match.
 */
import { View } from 'react-native';
import { ButtonIcon, type ButtonProps, ButtonText } from '#/components/Button';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { ResponsiveHorizontalScrollView } from '#/components/pills/ResponsiveHorizontalScrollView';
import { BookOnCalendarSegment } from '#/records/appointments/patientAppointments/BookOnCalendarSegment';
import type { TreatmentAction } from './useTreatmentActions';

/** All that one can do with a treatment, in one row that scrolls sideways where it is too long. */
export const TreatmentHeaderActions = ({ actions }: { actions: readonly TreatmentAction[] }) => (
  <ResponsiveHorizontalScrollView testID="treatment-header-actions" className="items-center gap-2 px-edge py-1">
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
  </ResponsiveHorizontalScrollView>
);

/**
 * Maps an action to its button, with the main one solid and the others outlined. Deleting is
 * hidden from members without the ability, while other actions pass no effect and so leave that
 * case to ProtectedButton's default. `part` is set only when the button is the first half of a
 * split one.
 */
const ActionButton = ({
  id,
  label,
  icon,
  iconWrapperClassName,
  actionType,
  isMain,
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
