/*
 * Draws one calendar as a pill button that behaves as a checkbox. It keeps no state: a press calls
 * onToggle, and the look changes once the caller passes a new isOn.
 */
import Check from 'lucide-react-native/icons/check';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '#/components/Button';
import { GoogleCalendarLogo } from '#/components/icons/GoogleCalendarLogo';
import { quickActionPillTriggerClassName } from '#/components/pills/pillLook';
import { useSensitiveText } from '#/components/sensitive/SensitiveText';
import { NAMELESS_CALENDAR } from './OwnCalendarsChecklist';
import { StackedColorDots } from './StackedColorDots';
import type { OwnExternalCalendar } from './useOwnExternalCalendars';

export const GOOGLE_LOGO_SIZE = 14;

type Props = {
  /**
   * The id is left out, so the caller must already know which calendar onToggle refers to.
   */
  calendar: Pick<OwnExternalCalendar, 'name' | 'color'>;
  isOn: boolean;
  onToggle: () => void;
  size: ButtonSize;
};

/** A pill that shows and hides the user's only external calendar. */
export function SingleCalendarTogglePill({ calendar, isOn, onToggle, size }: Props) {
  // The name is null when the calendar has no details row. The fallback serves the aria-label too,
  // so the checkbox is never nameless.
  const name = calendar.name || NAMELESS_CALENDAR;
  // The pill's classes, aria-checked and the check mark all follow isOn and must change together.
  return (
    <Button
      size={size}
      variant="outline"
      role="checkbox"
      aria-checked={isOn}
      aria-label={name}
      testID="quick-filter-own-calendars"
      className={quickActionPillTriggerClassName(isOn)}
      onPress={onToggle}
    >
      <GoogleCalendarLogo width={GOOGLE_LOGO_SIZE} height={GOOGLE_LOGO_SIZE} />
      <StackedColorDots colors={[calendar.color]} />
      <ButtonText className="text-xs" {...useSensitiveText()}>
        {name}
      </ButtonText>
      {isOn && <ButtonIcon as={Check} />}
    </Button>
  );
}
