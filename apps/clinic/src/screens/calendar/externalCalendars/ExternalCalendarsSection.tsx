/*
 * Draws the heading, the options menu, the checkboxes and the Google buttons for external
 * calendars. What is shown lives in the caller's visibility object: each checkbox turns a press
 * into a full replacement of that object and passes it up, and the new ticks come back down as
 * props. The link to Google takes another path, through the connection, actions and dialog of one
 * shared hook. The device's calendar adds a permission step before its box may be ticked.
 */
import Info from 'lucide-react-native/icons/info';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { Icon } from '#/components/Icon';
import { GoogleCalendarLogo } from '#/components/icons/GoogleCalendarLogo';
import { ActionsMenu } from '#/components/layers/ActionsMenu';
import { ResponsiveTooltip, ResponsiveTooltipText } from '#/components/layers/ResponsiveTooltip';
import { Text } from '#/components/Text';
import { showToast } from '#/components/toast';
import { getFullName } from '#/utils/getFullName';
import type { CalendarVisibility } from '../filters/calendarScopes';
import { CalendarCheckbox } from './CalendarCheckbox';
import { toggleInList } from './calendarSelections';
import { useDeviceCalendarPermission } from './deviceCalendar/deviceCalendarQueries';
import { askToReconnect } from './google/askToReconnect';
import { OwnCalendarsChecklist } from './OwnCalendarsChecklist';
import { useExternalCalendarActions } from './useExternalCalendarActions';
import { useMembersSharingCalendars } from './useMembersSharingCalendars';

type Props = {
  calendarVisibility: CalendarVisibility;
  onCalendarVisibilityChange: (visibility: CalendarVisibility) => void;
  /** Whether the surrounding layer is open. */
  isOpen: boolean;
};

/** Chooses which external calendars are shown beside the clinic's own, and manages the user's link to Google. */
export const ExternalCalendarsSection = (props: Props) => (
  <ThemedSuspenseAndErrorBoundary fallbackLoading={false}>
    <Section {...props} />
  </ThemedSuspenseAndErrorBoundary>
);

/**
 * Kept apart from the exported component because a boundary only catches what its descendants
 * throw or suspend on. If these hooks ran in the exported component, its own boundary would not
 * cover them.
 */
function Section({ calendarVisibility: visibility, onCalendarVisibilityChange, isOpen }: Props) {
  // The hook also returns the dialog element, which has to be rendered below together with the
  // menu that receives the actions.
  const { calendars, connection, isLinked, actions, dialog } = useExternalCalendarActions({ subscribed: isOpen });
  const colleagues = useMembersSharingCalendars();
  // The lists hold what is hidden, not what is shown, so a newly linked calendar or a colleague
  // who starts sharing appears ticked without any change here.
  const { hiddenOwnExternalCalendarIds: hiddenIds, hiddenRemoteCalendarUserIds: hiddenUserIds } = visibility;
  // Fills a partial change up to a complete visibility object, since the caller replaces its value
  // with what it receives. Hiding 'family' when nothing is hidden sends
  // hiddenOwnExternalCalendarIds as ['family'] and carries the other two fields over unchanged.
  const change = (changed: Partial<CalendarVisibility>) => onCalendarVisibilityChange({ ...visibility, ...changed });
  return (
    <View className="gap-1" testID="external-calendars">
      <View className="flex-row items-center justify-between">
        <Heading />
        <ActionsMenu place="row" actions={actions} testID="external-calendars-options" />
      </View>
      {connection.needsReauth && (
        <Button
          size="sm"
          variant="outline"
          action="warning"
          className="self-start"
          testID="external-calendars-reconnect"
          isLoading={connection.isConnecting}
          onPress={() => askToReconnect(connection.connect)}
        >
          <ButtonIcon as={TriangleAlert} />
          <ButtonText>فُقد الارتباط بتقويم Google</ButtonText>
        </Button>
      )}
      <OwnCalendarsChecklist
        calendars={calendars}
        hiddenIds={hiddenIds}
        onToggle={(id) => change({ hiddenOwnExternalCalendarIds: toggleInList(hiddenIds, id) })}
      >
        <DeviceCalendarCheckbox
          isShown={visibility.showLocalDeviceCalendar}
          onChange={(showLocalDeviceCalendar) => change({ showLocalDeviceCalendar })}
        />
        {colleagues.map(({ id, user_id, calendarColors, ...names }) => (
          <CalendarCheckbox
            key={id}
            label={getFullName(names) || '(بدون اسم)'}
            colors={calendarColors}
            isChecked={!hiddenUserIds.includes(user_id ?? '')}
            onChange={() => change({ hiddenRemoteCalendarUserIds: toggleInList(hiddenUserIds, user_id ?? '') })}
            testID={`member-calendar-${user_id}`}
            className="w-1/2"
          />
        ))}
      </OwnCalendarsChecklist>
      {!isLinked && (
        <Button
          size="sm"
          variant="outline"
          className="self-start"
          testID="connect-google-calendar"
          isLoading={connection.isConnecting}
          onPress={connection.connect}
        >
          <GoogleCalendarLogo width={16} height={16} />
          <ButtonText>ربط تقويم Google</ButtonText>
        </Button>
      )}
      {dialog}
    </View>
  );
}

/**
 * Used for both the tooltip's title and the visible heading, so the two stay the same.
 */
const TITLE = 'التقاويم الخارجيّة';

/**
 * The trigger's props must be spread on the View, as they are what ties it to the tooltip. The
 * info icon is drawn only in 'tooltip' mode.
 */
const Heading = () => (
  <ResponsiveTooltip
    title={TITLE}
    trigger={(props, { mode }) => (
      <View {...props} className="flex-row items-center gap-1.5">
        <Text role="heading" className="font-medium text-sm">
          {TITLE}
        </Text>
        {mode === 'tooltip' && <Icon as={Info} className="size-3.5 text-typography-500" />}
      </View>
    )}
  >
    <ResponsiveTooltipText>
      تظهر أحداث تقاويمك وتقاويم زملائك إلى جانب مواعيد العيادة، فلا تُحجز مواعيد تتعارض معها. لا يرى زملاؤك من تقاويمك
      إلا ما شاركته، ودون عناوين أحداثه.
    </ResponsiveTooltipText>
  </ResponsiveTooltip>
);

type DeviceProps = { isShown: boolean; onChange: (isShown: boolean) => void };

/**
 * The tick follows isShown alone, not the permission. The permission hook runs before the early
 * return so that the order of hooks stays the same on every render.
 */
function DeviceCalendarCheckbox({ isShown, onChange }: DeviceProps) {
  const { isSupported, granted, request } = useDeviceCalendarPermission();
  if (!isSupported) return null;
  const toggle = async () => {
    // Hiding needs no permission, so it comes before any question to the device.
    if (isShown) return onChange(false);
    // A permission already known to be granted skips the request. A request that fails resolves to
    // false instead of throwing, so it ends in the toast below, just like a refusal.
    if (granted || (await request())) return onChange(true);
    // Reached only when showing was refused. onChange has not been called, so the box stays
    // unticked and another press asks again.
    showToast({
      id: 'device-calendar-permission-denied',
      tone: 'warning',
      place: 'top',
      text: 'لا يمكن عرض أحداث تقويم الجهاز دون إذن الوصول إلى التقويم. يمكنك منح الإذن من إعدادات الجهاز.',
    });
  };
  return (
    <CalendarCheckbox
      label="تقويم الجهاز"
      colors={[null]}
      isChecked={isShown}
      onChange={() => void toggle()}
      testID="device-calendar"
      className="w-1/2"
    />
  );
}
