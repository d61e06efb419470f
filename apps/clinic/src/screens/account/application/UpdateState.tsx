/*
 * Presents the state of the application's files: a found update to apply, a running download, or a
 * button to check. It keeps no copy of that state but reads updateState$ and installState$, which
 * the install and update library also works with. A check returns nothing useful to the button;
 * its outcome is read from updateState$ once the call has finished. The section disappears when
 * offline mode is not allowed. The ready test and StateLine are exported for the web variant of
 * OfflineMode.
 */
import { useValue } from '@legendapp/state/react';
import Check from 'lucide-react-native/icons/check';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Download from 'lucide-react-native/icons/download';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Icon, type IconComponent } from '#/components/Icon';
import { ProgressBar } from '#/components/ProgressBar';
import { Text } from '#/components/Text';
import { showToast } from '#/components/toast';
import { applyFoundUpdateOrTell } from '#/components/updates/applyFoundUpdate';
import { formatBytes } from '#/library/files/formatBytes';
import { canCheckForUpdatesManually, checkForUpdates } from '#/library/installOrUpdate/checkForUpdates';
import {
  appDownload,
  hasUpdateFailed,
  installState$,
  isInstallableUpdate,
  isUpdateBusy,
  isUpToDate,
  updateState$,
} from '#/library/installOrUpdate/updateState';
import { useLocale } from '#/library/locale/LocaleProvider';
import { isOfflineModeAllowed$, isTrulyOffline$ } from '#/library/session/offline';

const CHECK_FAILED = 'فشل البحث عن التحديثات.';
const UP_TO_DATE_SHOWN_MS = 4000;

/** Whether all files of this version are on the device, and no newer version is waiting. */
export const useIsReadyOffline = (): boolean => {
  const updateState = useValue(updateState$);
  // Either a finished first installation or a finished update will do. The second can also mean
  // that a newer version was found: the state is then done with an installable result, and the
  // line below turns the answer to false.
  const isReady = useValue(installState$).state === 'done' || updateState.state === 'done';
  return isReady && !isInstallableUpdate(updateState);
};

/** Checks for a newer version, shows its download, and applies it. */
export function UpdateState() {
  const isAllowed = useValue(isOfflineModeAllowed$);
  const updateState = useValue(updateState$);
  // Must stay below the hooks above it, which have to run on every render.
  if (!isAllowed) return null;
  const isFound = isInstallableUpdate(updateState);
  // Matters only where no manual check is possible. With a check button, the failure is told by a
  // toast after the press.
  const hasFailed = updateState.state === 'check_for_updates_error';
  return (
    <View className="items-start gap-3">
      {isFound && <FoundUpdate />}
      <RunningDownload />
      {!isFound && canCheckForUpdatesManually && <CheckButton />}
      {!isFound && !canCheckForUpdatesManually && hasFailed && (
        <StateLine icon={CircleAlert} className="text-error-600" text={CHECK_FAILED} />
      )}
    </View>
  );
}

type LineProps = { icon: IconComponent; className: string; text: string };

/**
 * The class name goes to both the icon and the text, so one colour class tints the whole line.
 */
export const StateLine = ({ icon, className, text }: LineProps) => (
  <View className="flex-row items-center gap-1.5">
    <Icon as={icon} className={`size-4 ${className}`} />
    <Text className={`shrink text-xs ${className}`}>{text}</Text>
  </View>
);

const FoundUpdate = () => (
  <View className="flex-row flex-wrap items-center gap-3">
    <Text className="shrink text-sm text-success-700">يتوفر تحديث جديد للتطبيق</Text>
    <Button size="sm" action="positive" testID="apply-found-update" onPress={applyFoundUpdateOrTell}>
      <ButtonIcon as={Download} />
      <ButtonText>تطبيق التحديث</ButtonText>
    </Button>
  </View>
);

function RunningDownload() {
  const { locale } = useLocale();
  // Merges both observables into the one download to show. When both are running, that of the
  // update wins.
  const { kind, progress, details } = appDownload(useValue(installState$), useValue(updateState$));
  if (!kind) return null;
  // Also given to the progress bar as its label, so the same words are seen and announced.
  const label = kind === 'update' ? 'يجري تنزيل التحديث…' : 'يجري تجهيز التطبيق للعمل دون اتصال…';
  return (
    <View className="w-full gap-1.5">
      <View className="flex-row flex-wrap justify-between gap-x-3">
        <Text className="text-typography-600 text-xs">{label}</Text>
        {details && (
          <Text className="text-typography-500 text-xs">
            {formatBytes(details.loadedBytes, locale)} من {formatBytes(details.totalBytes, locale)}
          </Text>
        )}
      </View>
      <ProgressBar value={progress} label={label} />
    </View>
  );
}

function CheckButton() {
  const isOffline = useValue(isTrulyOffline$);
  // The function makes this a derived value: the button re-renders when the answer changes between
  // busy and not busy, and not at every step of the progress.
  const isBusy = useValue(() => isUpdateBusy(updateState$.get()));
  const [isUpToDateShown, setIsUpToDateShown] = useState(false);
  // Takes the message down after 4000 ms. The cleanup clears the timer when the message goes early
  // or the button unmounts, for example because an update was found.
  useEffect(() => {
    if (!isUpToDateShown) return;
    const timer = setTimeout(() => setIsUpToDateShown(false), UP_TO_DATE_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [isUpToDateShown]);
  const check = async () => {
    await checkForUpdates();
    // The state is read after the await, since the check leaves its result there. peek reads it
    // without subscribing, which is enough in an event handler.
    const state = updateState$.peek();
    // Whoever didn't answer may have a newer version.
    const isUnanswered = state.state === 'check_for_updates_done' && state.incomplete === true;
    // An incomplete check with a null result must not count as up to date: it sets false here and
    // leads to the error toast below. A complete one with a null result shows the message and no
    // toast.
    setIsUpToDateShown(isUpToDate(state) && !isUnanswered);
    if (isUnanswered || hasUpdateFailed(state)) showToast({ id: 'update', tone: 'error', text: CHECK_FAILED });
  };
  return (
    <Button
      size="sm"
      variant="outline"
      action="positive"
      testID="check-for-updates"
      isDisabled={isOffline || isBusy}
      isLoading={isBusy}
      onPress={check}
    >
      <ButtonIcon as={isUpToDateShown ? Check : RefreshCw} />
      <ButtonText>{isUpToDateShown ? 'لا تتوفر تحديثات جديدة' : 'تحقق من وجود التحديثات'}</ButtonText>
    </Button>
  );
}
