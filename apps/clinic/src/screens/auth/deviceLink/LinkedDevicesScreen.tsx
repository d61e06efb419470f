/*
 * Lists the devices where the account is signed in, beneath the panel that links another one. The
 * list does the scrolling, so the page's own scroll view is off and the panel travels in the list
 * header. While there are no sessions to show, the empty slot reports loading or failure and can
 * refetch. Header, rows and status share border classes, so together they look like one box.
 */
import { View } from 'react-native';
import { DeviceLinkPanel } from '#/components/deviceLink/DeviceLinkPanel';
import { LINK_PANEL_COPY } from '#/components/deviceLink/linkPanelCopy';
import { MonitorSmartphoneIcon } from '#/components/icons';
import { LegendList } from '#/components/lists/LegendList';
import { SettingsPage } from '#/components/SettingsPage';
import { Text } from '#/components/Text';
import { forReader } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { mergeClasses } from '#/utils/mergeClasses';
import { SignedInDeviceRow } from './devices/SignedInDeviceRow';
import { SignedInDevicesStatus } from './devices/SignedInDevicesStatus';
import { type SignedInSession, useSignedInSessions } from './devices/useSignedInSessions';

/**
 * The heading draws the top of the box, and each row or the status block continues its sides.
 */
const SIDES = 'mx-4 border-outline-200 border-x';
/**
 * Closes the box at the bottom. Only the last row gets it: with three sessions that is index 2,
 * while indexes 1 and 2 also get a dividing line on top. A single row gets this end and no
 * divider.
 */
const END = 'mb-6 overflow-hidden rounded-b-lg border-b';
const keyOf = ({ id }: SignedInSession) => id;

/** Signs the user in on other devices, and out of them. */
export function LinkedDevicesScreen() {
  const gender = useReaderGender();
  // Without data the list is empty, which is what brings up the status block for both the pending
  // and the failed state.
  const { data: sessions = [], error, isPending, isRefetching, refetch } = useSignedInSessions();
  return (
    <SettingsPage
      title="الأجهزة المرتبطة"
      banner={{ icon: MonitorSmartphoneIcon, text: forReader(LINK_PANEL_COPY.pageSubtitle, gender) }}
      useScrollView={false}
    >
      <LegendList
        data={sessions}
        keyExtractor={keyOf}
        estimatedItemSize={72}
        keyboardShouldPersistTaps="handled"
        ListHeaderComponent={
          <View className="gap-3 px-4">
            <View className="overflow-hidden rounded-lg border border-outline-200 bg-background-0">
              <DeviceLinkPanel />
            </View>
            <Text className="text-typography-500 text-xs">{forReader(LINK_PANEL_COPY.safetyNote, gender)}</Text>
            <Text
              role="heading"
              className="mt-3 rounded-t-lg border border-outline-200 bg-background-100 px-4 py-2 font-semibold text-xs"
            >
              الأجهزة التي سجّلت الدخول
            </Text>
          </View>
        }
        ListEmptyComponent={
          <View className={mergeClasses(SIDES, END)}>
            <SignedInDevicesStatus
              isPending={isPending}
              error={error}
              isRefetching={isRefetching}
              onRetry={() => void refetch()}
            />
          </View>
        }
        renderItem={({ item, index }) => (
          <View
            testID="signed-in-device"
            className={mergeClasses(
              SIDES,
              index > 0 && 'border-t border-t-outline-100',
              index === sessions.length - 1 && END,
            )}
          >
            <SignedInDeviceRow session={item} />
          </View>
        )}
      />
    </SettingsPage>
  );
}
