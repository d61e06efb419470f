/*
 * Shows the controls for the user's own external calendars, whose form depends on how many there
 * are. Visibility is held by the parent as a list of hidden ids: a toggle sends back a changed
 * copy, and the new props update the checkmarks and the highlight. The calendars, the state of the
 * connection and the further actions come from one hook, which is called inside the Suspense
 * boundary so that waiting for data blanks these pills and not the screen around them.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import Link from 'lucide-react-native/icons/link';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { Suspense } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '#/components/Button';
import { GoogleCalendarLogo } from '#/components/icons/GoogleCalendarLogo';
import type { TriggerProps } from '#/components/layers/ResponsiveLayer';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { useOpenState } from '#/components/layers/useOpenState';
import { quickActionPillTriggerClassName } from '#/components/pills/pillLook';
import type { CalendarVisibility } from '../filters/calendarScopes';
import { toggleInList } from './calendarSelections';
import { askToReconnect } from './google/askToReconnect';
import { NAMELESS_CALENDAR } from './OwnCalendarsChecklist';
import { GOOGLE_LOGO_SIZE, SingleCalendarTogglePill } from './SingleCalendarTogglePill';
import { StackedColorDots } from './StackedColorDots';
import { useExternalCalendarActions } from './useExternalCalendarActions';

const EXTERNAL_CALENDARS_LABEL = 'تقاويمي الخارجية';

type Props = {
  calendarVisibility: CalendarVisibility;
  onCalendarVisibilityChange: (visibility: CalendarVisibility) => void;
  size: ButtonSize;
};

/** The pill of the user's own external calendars: shows and hides them, and manages the link to Google. */
export const ExternalCalendarsPill = (props: Props) => (
  <Suspense>
    <Pills {...props} />
  </Suspense>
);

function Pills({ calendarVisibility: visibility, onCalendarVisibilityChange, size }: Props) {
  const { calendars, connection, isLinked, actions, dialog } = useExternalCalendarActions();
  const { isOpen, open, close } = useOpenState({});
  // Holds what is hidden, not what is shown, so a newly linked calendar is visible without any
  // change to this list.
  const hiddenIds = visibility.hiddenOwnExternalCalendarIds;
  // Spreads the old visibility first, because the callback receives the whole object and the other
  // scopes would be lost otherwise.
  const toggle = (id: string) =>
    onCalendarVisibilityChange({ ...visibility, hiddenOwnExternalCalendarIds: toggleInList(hiddenIds, id) });
  // Without calendars, just the menu appears. A single one gets its own toggle beside the menu,
  // which then only manages the link. From two on, the toggles move into the menu as checkable
  // items, and the menu's trigger becomes the filter pill.
  const [first, ...others] = calendars;
  const isFilter = others.length > 0;
  return (
    <View className="flex-row gap-2">
      {first && !isFilter && (
        <SingleCalendarTogglePill
          calendar={first}
          isOn={!hiddenIds.includes(first.id)}
          onToggle={() => toggle(first.id)}
          size={size}
        />
      )}
      <ResponsiveMenu
        label={EXTERNAL_CALENDARS_LABEL}
        isOpen={isOpen}
        onOpen={open}
        onClose={close}
        // Users often toggle several calendars one after the other.
        closeOnSelect={false}
        trigger={(trigger) => (
          <Trigger
            {...trigger}
            size={size}
            label={isFilter ? EXTERNAL_CALENDARS_LABEL : 'Google Calendar'}
            isFilter={isFilter}
            isActive={calendars.some(({ id }) => hiddenIds.includes(id))}
            needsReauth={connection.needsReauth}
          />
        )}
      >
        {({ Item, Icon, Label, Separator }) => (
          <>
            {isFilter &&
              calendars.map(({ id, name, color }) => (
                <Item
                  key={id}
                  textValue={name || NAMELESS_CALENDAR}
                  isChecked={!hiddenIds.includes(id)}
                  onPress={() => toggle(id)}
                >
                  <StackedColorDots colors={[color]} />
                  <Label>{name || NAMELESS_CALENDAR}</Label>
                </Item>
              ))}
            {isFilter && <Separator />}
            {connection.needsReauth && (
              <Item
                key="reconnect"
                onPress={() => {
                  // The menu stays open on a selection for the sake of the toggles, so entries
                  // that lead elsewhere must close it themselves, here before the question
                  // appears.
                  close();
                  askToReconnect(connection.connect);
                }}
              >
                <Icon as={TriangleAlert} className="text-warning-700" />
                <Label>إعادة الاتصال</Label>
              </Item>
            )}
            {!isLinked && (
              <Item
                key="connect"
                onPress={() => {
                  // Closed first as well, so that the menu isn't left open while the connection is
                  // being made.
                  close();
                  connection.connect();
                }}
              >
                <Icon as={Link} />
                <Label>ربط تقويم Google</Label>
              </Item>
            )}
            {actions.map(({ id, label, icon, isDestructive, onPress }) => (
              <Item
                key={id}
                isDestructive={isDestructive}
                onPress={() => {
                  // The same holds for the hook's actions. The hook's dialog is rendered outside
                  // the menu, so closing the menu doesn't unmount it.
                  close();
                  onPress();
                }}
              >
                <Icon as={icon} />
                <Label>{label}</Label>
              </Item>
            ))}
          </>
        )}
      </ResponsiveMenu>
      {dialog}
    </View>
  );
}

type PillTriggerProps = TriggerProps & {
  size: ButtonSize;
  /**
   * Visible on the button, and the start of its accessible name, to which a needed reconnection is
   * added.
   */
  label: string;
  /** Whether the menu shows and hides calendars, not only manages the link. */
  isFilter: boolean;
  /** Whether some calendars are hidden. */
  isActive: boolean;
  needsReauth: boolean;
};

/**
 * The menu's own trigger props are spread first, so the look and the label set here win over them.
 * Hiding the only calendar makes isActive true, yet the pill isn't highlighted, because isFilter
 * is false and the separate toggle shows that state. The last icon follows the same split: an
 * arrow that turns with aria-expanded for the filter, an ellipsis for a menu that just manages the
 * link.
 */
const Trigger = ({ size, label, isFilter, isActive, needsReauth, ...trigger }: PillTriggerProps) => (
  <Button
    {...trigger}
    size={size}
    variant="outline"
    aria-label={needsReauth ? `${label} (يتطلب إعادة الربط)` : label}
    testID={isFilter ? 'quick-filter-own-calendars' : 'quick-filter-external-calendars-options'}
    className={quickActionPillTriggerClassName(isFilter && isActive)}
  >
    <GoogleCalendarLogo width={GOOGLE_LOGO_SIZE} height={GOOGLE_LOGO_SIZE} />
    <ButtonText className="text-xs">{label}</ButtonText>
    {needsReauth && (
      <View testID="external-calendars-reconnect-warning">
        <ButtonIcon as={TriangleAlert} className="text-warning-700" />
      </View>
    )}
    <ButtonIcon as={isFilter ? (trigger['aria-expanded'] ? ChevronUp : ChevronDown) : Ellipsis} />
  </Button>
);
