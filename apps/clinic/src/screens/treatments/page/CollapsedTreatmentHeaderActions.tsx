/*
 * Fits a treatment's actions into a narrow bar: payment and appointment become icon buttons, and
 * the rest goes into a menu. The remaining props are handed on to `CollapsedActions`, which needs
 * them to follow the scrolling.
 */
import { IconButton } from '#/components/IconButton';
import { ActionsMenu } from '#/components/layers/ActionsMenu';
import { CollapsedActions } from '#/components/tabs/CollapsedActions';
import type { CollapsingHeader } from '#/components/tabs/headerCollapse';
import { BOOK_ON_CALENDAR } from '#/records/appointments/patientAppointments/bookOnCalendar';
import type { TreatmentAction } from './useTreatmentActions';

/** `actions` are those that the member may do. */
type Props = CollapsingHeader & { actions: readonly TreatmentAction[] };

/** `TreatmentHeaderActions` in short: stands in the page's bar while the row itself is scrolled away. */
export function CollapsedTreatmentHeaderActions({ actions, ...collapse }: Props) {
  const isAtHand = ({ id }: TreatmentAction) => id === 'payment' || id === 'appointment';
  // One action can give no entry, one or two. An appointment action is left out as a button of its
  // own, but its `onBookOnCalendar` still adds a calendar entry; any other action gives itself,
  // followed by a calendar entry if it has that callback.
  const others = actions.flatMap((action) => [
    ...(isAtHand(action) ? [] : [action]),
    ...(action.onBookOnCalendar ? [{ ...BOOK_ON_CALENDAR, id: 'calendar', onPress: action.onBookOnCalendar }] : []),
  ]);
  if (actions.length === 0) return null;
  return (
    <CollapsedActions {...collapse}>
      {actions.filter(isAtHand).map(({ id, icon, label, onPress }) => (
        <IconButton
          key={id}
          look="outline"
          icon={icon}
          label={label}
          testID={`collapsed-treatment-${id}`}
          onPress={onPress}
        />
      ))}
      {others.length > 0 && <ActionsMenu place="bar" actions={others} testID="collapsed-treatment-menu" />}
    </CollapsedActions>
  );
}
