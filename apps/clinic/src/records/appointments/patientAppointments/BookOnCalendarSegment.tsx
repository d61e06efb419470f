/*
 * Renders a button with an icon and no text, which is why its label goes both to a tooltip and to
 * `aria-label`. Label, icon and ability are read from one shared constant.
 */
import { ButtonIcon, type ButtonProps } from '#/components/Button';
import { HoverOnlyTooltip } from '#/components/layers/Tooltip';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { BOOK_ON_CALENDAR } from './bookOnCalendar';

/**
 * The parent decides what a press does; the ability that protects the button is fixed here and
 * can't be overridden.
 */
type Props = Pick<ButtonProps, 'action' | 'onPress'>;

/** The second half of the button `NEW_APPOINTMENT`. It opens the calendar, where the time is chosen. */
export const BookOnCalendarSegment = ({ action, onPress }: Props) => (
  <HoverOnlyTooltip label={BOOK_ON_CALENDAR.label}>
    {(tooltip) => (
      <ProtectedButton
        {...tooltip}
        ability={BOOK_ON_CALENDAR.ability}
        part="last"
        size="sm"
        variant="outline"
        action={action}
        aria-label={BOOK_ON_CALENDAR.label}
        className="px-2.5"
        onPress={onPress}
        testID="book-on-calendar"
      >
        <ButtonIcon as={BOOK_ON_CALENDAR.icon} />
      </ProtectedButton>
    )}
  </HoverOnlyTooltip>
);
