/*
 * Shows the storage report as an overview and one card for each of its sections, and lets the user
 * group and free the files. `useStorageReport` supplies the report in up to two steps, files
 * first, so the screen has to tell a part that is still being measured from one that failed. A
 * press on a card's button goes through `askToFree`, which asks first and then calls `evict`; the
 * hook then measures again and the new report arrives here as state.
 */
import { useValue } from '@legendapp/state/react';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { useChartColors } from '#/components/charts/useChartColors';
import { NoticeBox } from '#/components/NoticeBox';
import { SettingsPage } from '#/components/SettingsPage';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { useIsAtLeast } from '#/components/viewport';
import { useIsDisconnected } from '#/library/data/useIsDisconnected';
import { type StorageReport, StorageSection } from '#/library/files/storage/buildStorageReport';
import { FileGrouping } from '#/library/files/storage/groupCachedFiles';
import { useLocale } from '#/library/locale/LocaleProvider';
import { isTrulyOffline$ } from '#/library/session/offline';
import { colorSlices } from './colorSlices';
import { GroupingChoice } from './GroupingChoice';
import { SectionCard } from './SectionCard';
import { StorageOverview } from './StorageOverview';
import { useFreeing } from './useFreeing';
import { useStorageReport } from './useStorageReport';

const TITLE = 'التخزين';

/** The message for a part that could not be measured: every device has files and a database. */
const describeGap = ({ cache, database }: StorageReport) => {
  // If both parts are missing, the message about the files wins, and the one about the database
  // shows once the files can be read.
  if (!cache) return 'تعذّر قياس الملفات المحفوظة على هذا الجهاز.';
  return database ? null : 'تعذّر قياس قاعدة البيانات.';
};

/** The space that the application uses on this device, with buttons to free some of it. */
export function StorageScreen() {
  // A new grouping changes the argument of `useStorageReport` and so starts a new measurement.
  const [grouping, setGrouping] = useState<FileGrouping>(FileGrouping.Collection);
  const { report, isLoading, error, refresh, evict } = useStorageReport(grouping);
  const { isEvicting, askToFree } = useFreeing(evict);
  const isDisconnected = useIsDisconnected();
  // `useIsDisconnected` is called beforehand because `||` would skip the hook whenever the first
  // value is true, and hooks must run in the same order on every render.
  const isOffline = useValue(isTrulyOffline$) || isDisconnected;
  const hasColumns = useIsAtLeast('lg');
  const chartColor = useChartColors();
  const { percentFormatter } = useLocale();

  // A missing part counts as a fault only after loading, since the first report can arrive without
  // the database. Without a fault the value is falsy, which the notice and the spinner below rely
  // on.
  const fault = error ? 'تعذّر قياس المساحة على هذا الجهاز.' : !isLoading && report && describeGap(report);
  const notice = fault && (
    <NoticeBox tone="error" icon={CircleAlert}>
      <View className="flex-row flex-wrap items-center justify-between gap-x-3">
        <Text className="text-error-800 text-sm">{fault}</Text>
        <Button variant="outline" action="secondary" size="xs" onPress={refresh}>
          <ButtonText>إعادة المحاولة</ButtonText>
        </Button>
      </View>
    </NoticeBox>
  );
  // Without a report there is either a failed measurement, shown as the notice with its retry
  // button, or a running one, shown as the spinner.
  if (!report) {
    return (
      <SettingsPage title={TITLE} className="px-4 pb-10">
        {notice || (
          <View className="grow items-center justify-center">
            <Spinner size="large" />
          </View>
        )}
      </SettingsPage>
    );
  }

  // A report that already has its database stays on screen during a new measurement, so the total
  // doesn't vanish when the grouping changes.
  const isMeasuring = isLoading && !report.database;
  // Coloured once for the whole report, so that a slice looks the same in the ring and in its
  // card.
  const colors = colorSlices(report.slices, chartColor);
  const colorOf = ({ id }: { id: string }) => colors.get(id) ?? '';
  // A `total` of null means that the sum is not complete yet, so no percentages can be shown.
  const common = {
    report,
    total: isMeasuring ? null : report.totalBytes,
    colorOf,
    percentFormatter,
    onEvict: askToFree,
    isEvicting,
  };
  // Without a cache there is no card at all, because an empty one would claim that no files are
  // stored. The offline note also needs something to free, as it warns about freed photos.
  const files = report.cache && (
    <SectionCard
      {...common}
      section={StorageSection.Files}
      title="الملفات"
      subtitle="ما حُفظ منها على هذا الجهاز"
      headerControl={<GroupingChoice value={grouping} onChange={setGrouping} />}
      note={isOffline && report.reclaimableBytes > 0 ? <OfflineNote /> : undefined}
      emptyMessage="لا ملفات محفوظة على هذا الجهاز بعد."
    />
  );
  const database = (
    <SectionCard
      {...common}
      section={StorageSection.Database}
      title="قاعدة البيانات"
      subtitle="بيانات العيادة"
      emptyMessage={isMeasuring ? 'جارٍ القياس…' : undefined}
    />
  );
  const offline = (
    <SectionCard
      {...common}
      section={StorageSection.Offline}
      title="العمل دون إنترنت"
      subtitle="ما يحفظه المتصفح من التطبيق"
    />
  );
  const app = (
    <SectionCard {...common} section={StorageSection.App} title="التطبيق" subtitle="ما يشغله على هذا الجهاز" />
  );
  // Two columns pair the files with offline use and the database with the application; in one
  // column the database comes second.
  return (
    <SettingsPage title={TITLE} className="gap-3 px-4 pb-10">
      {notice}
      <StorageOverview report={report} colorOf={colorOf} isMeasuring={isMeasuring} isEvicting={isEvicting} />
      {hasColumns ? (
        <View className="flex-row items-start gap-3">
          <View className="flex-1 gap-3">
            {files}
            {offline}
          </View>
          <View className="flex-1 gap-3">
            {database}
            {app}
          </View>
        </View>
      ) : (
        <>
          {files}
          {database}
          {offline}
          {app}
        </>
      )}
    </SettingsPage>
  );
}

/**
 * Can stand below its use because `StorageScreen` reads it while rendering, after the module has
 * been evaluated.
 */
const OfflineNote = () => (
  <NoticeBox tone="warning" icon={WifiOff} isOutlined className="border-0 px-0">
    لا اتصال بالإنترنت الآن. الصور التي تُفرَّغ لا يمكن فتحها حتى يعود.
  </NoticeBox>
);
