/*
 * Shows up to two highlighted entries in a menu, each driven by its own observable: one applies a
 * found update, the other dismisses the notice about offline use. The component renders nothing
 * while neither applies, and otherwise closes its entries off with a separator.
 */
import { useValue } from '@legendapp/state/react';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Download from 'lucide-react-native/icons/download';
import { View } from 'react-native';
import type { IconComponent } from '#/components/Icon';
import { menuParts } from '#/components/layers/MenuParts';
import { Text } from '#/components/Text';
import { applyFoundUpdateOrTell } from '#/components/updates/applyFoundUpdate';
import { isInstallableUpdate, updateState$ } from '#/library/installOrUpdate/updateState';
import {
  dismissOfflineReadyNotification,
  serviceWorkerOfflineCacheState$,
} from '#/library/installOrUpdate/web/offlineCacheState';

const { Item, Label, Icon, Separator } = menuParts;

/**
 * The handler may return anything, a promise included, since Entry ignores the result.
 */
type Props = { icon: IconComponent; title: string; line: string; testID: string; onPress: () => unknown };

/**
 * Using void keeps a returned promise from reaching Item. Nothing here waits for it or catches its
 * failure, so handlers must deal with their own errors.
 */
const Entry = ({ icon, title, line, testID, onPress }: Props) => (
  <Item textValue={title} testID={testID} className="bg-primary-50 py-2" onPress={() => void onPress()}>
    <Icon as={icon} className="text-primary-700" />
    <View className="shrink">
      <Label className="font-semibold text-primary-800">{title}</Label>
      <Text className="text-typography-500 text-xs">{line}</Text>
    </View>
  </Item>
);

/** The profile menu's first entries: an update that was found, and that the application now works offline. */
export default function UpdateMenuEntries() {
  // The selector reduces the whole update state to a boolean, so steps such as download progress
  // do not render the menu again while the answer stays the same.
  const isUpdateFound = useValue(() => isInstallableUpdate(updateState$.get()));
  const isOfflineReady = useValue(serviceWorkerOfflineCacheState$.showOfflineReadyNotification);
  // Leaving early also keeps the separator from standing alone at the top of the menu.
  if (!isUpdateFound && !isOfflineReady) return null;
  return (
    <>
      {isUpdateFound && (
        <Entry
          icon={Download}
          title="تحديث التطبيق"
          line="يتوفّر إصدار جديد"
          testID="apply-update"
          onPress={applyFoundUpdateOrTell}
        />
      )}
      {isOfflineReady && (
        <Entry
          icon={CircleCheck}
          title="التطبيق جاهز للعمل دون اتصال"
          line="إخفاء هذا الإشعار"
          testID="offline-ready-dismiss"
          onPress={dismissOfflineReadyNotification}
        />
      )}
      <Separator />
    </>
  );
}
