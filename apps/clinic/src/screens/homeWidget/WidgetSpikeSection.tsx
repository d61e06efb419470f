/*
 * Shows what the last widget refresh left in storage, and lets a tester start another. The marker
 * in the state is a snapshot, taken when the section mounts, after each refresh started here and
 * at a press of the second button. A refresh in the background therefore doesn't show up by
 * itself.
 */
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import ScanSearch from 'lucide-react-native/icons/scan-search';
import Smartphone from 'lucide-react-native/icons/smartphone';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { IconTile } from '#/components/IconTile';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { RowGroup } from '#/components/RowGroup';
import { Text } from '#/components/Text';
import { createLogger } from '#/library/logging/createLogger';
import { readWidgetRefreshMarker } from './refreshMarker';
import { runWidgetRefreshNow } from './refreshWidget';
import { summariseRefresh } from './summariseRefresh';

const logger = createLogger('Widget');

/** For testers: the result of the last refresh of the home screen's widget, and a button for another one. */
export function WidgetSpikeSection() {
  // Passed without being called, so that React reads the storage for the first render only.
  const [marker, setMarker] = useState(readWidgetRefreshMarker);
  // Disables the button while a refresh runs, so that a second press doesn't start another beside
  // it.
  const [isRefreshing, setIsRefreshing] = useState(false);
  const readAgain = () => setMarker(readWidgetRefreshMarker());
  const refresh = async () => {
    setIsRefreshing(true);
    // The error is caught here so that the next two steps run after a failure too. Otherwise the
    // button would stay disabled.
    await runWidgetRefreshNow().catch((error) => logger.error('Manual widget refresh failed:', error));
    // Also needed after a failure, since the marker may tell how far the refresh came.
    readAgain();
    setIsRefreshing(false);
  };
  return (
    <RowGroup title="ودجة مواعيد اليوم (تجربة)">
      <View className="flex-row flex-wrap gap-2 px-4 py-3">
        <Button
          variant="outline"
          action="secondary"
          isDisabled={isRefreshing}
          onPress={refresh}
          testID="refresh-home-widget"
        >
          <ButtonIcon as={RefreshCw} />
          <ButtonText>تحديث ودجة مواعيد اليوم الآن</ButtonText>
        </Button>
        <Button variant="link" onPress={readAgain} testID="read-widget-marker">
          <ButtonIcon as={ScanSearch} />
          <ButtonText>قراءة نتيجة آخر تحديث</ButtonText>
        </Button>
      </View>
      <ListDetailItem
        testID="widget-marker"
        media={<IconTile icon={Smartphone} tone="amber" />}
        main="آخر تحديث للودجة"
        sub={<Text className="font-mono text-typography-500 text-xs">{summariseRefresh(marker)}</Text>}
      />
    </RowGroup>
  );
}
