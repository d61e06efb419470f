/*
 * Lists failed transfers in a layer and lets each be retried or discarded. The summary's `failed`
 * list comes in as a prop, `useFailedRows` reads names, reasons and pictures for it from the
 * database, and each row's buttons go through `run`. An action doesn't take its row out of the
 * list itself: the row goes once the summary no longer has that transfer and the rows are read
 * again. Until the first read has ended, `rows` is undefined and neither rows nor the empty state
 * are shown.
 */
import FileCheck from 'lucide-react-native/icons/file-check';
import FileX from 'lucide-react-native/icons/file-x';
import RotateCw from 'lucide-react-native/icons/rotate-cw';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSystem } from '#/library/data/liveQueries';
import type { FailedTransferRow } from '#/library/files/summary/buildFailedRows';
import { readFailedRows } from '#/library/files/summary/readFailedRows';
import type { TransferSummary } from '#/library/files/summary/TransferSummary';
import { useTransferControls } from '#/library/files/summary/useTransferControls';
import { transferKey } from '#/library/files/transferRules';
import type { TransferKind } from '#/library/files/vocabulary';
import { useLocale } from '#/library/locale/LocaleProvider';
import { countFiles } from '#/utils/countFiles';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonIcon, ButtonText } from '../Button';
import { ResponsiveLayer, ResponsiveLayerScrollView } from '../layers/ResponsiveLayer';
import { useDrawnCount } from '../lists/useDrawnCount';
import { NonIdealState, stateIcon } from '../NonIdealState';
import { SensitiveText } from '../sensitive/SensitiveText';
import { Text } from '../Text';
import { useIsMobile } from '../viewport';
import { FileThumbnailBox } from './FileThumbnailBox';

/**
 * The word in parentheses after a file's name.
 */
const KINDS: Record<TransferKind, string> = { upload: 'رفع', download: 'تنزيل' };

type Props = Pick<TransferSummary, 'failed' | 'uploads'> & { isOpen: boolean; onClose: () => void };

/** The files that could not be sent or fetched, why, and what can be done about each. */
export function FailedTransfersLayer({ isOpen, onClose, failed, uploads }: Props) {
  const { numberFormatter } = useLocale();
  const rows = useFailedRows(isOpen, failed);
  const { retry, discard } = useTransferControls();
  const [busyKey, setBusyKey] = useState<string>();
  const [failure, setFailure] = useState<string>();
  // The failure of an earlier visit says nothing about the files that are listed now.
  useEffect(() => {
    if (isOpen) setFailure(undefined);
  }, [isOpen]);
  // Only uploads count, as the text is about what hasn't reached the server: 1 in flight and 2
  // paused make 3 files, whatever is being downloaded.
  const unsentCount = uploads.inFlightCount + uploads.pausedCount;
  // The list below is cut to this count. Before the first read there are no rows to count, hence
  // the 0.
  const drawnCount = useDrawnCount(rows?.length ?? 0);

  // Runs one action for a row and marks the row as busy meanwhile. Errors end here as a message
  // above the list, so the promise that the button's handler gets doesn't reject. If A is pressed
  // and then B, `busyKey` holds B's key; when A ends, its key isn't the current one, and B stays
  // busy.
  const run = async ({ rowKey, fileId, kind }: FailedTransferRow, act: typeof retry) => {
    setBusyKey(rowKey);
    setFailure(undefined);
    try {
      await act(fileId, kind);
    } catch (error) {
      // Anything can be thrown, so a value that isn't an `Error` is turned into text.
      setFailure(error instanceof Error ? error.message : String(error));
    }
    // Another row may be busy by now.
    setBusyKey((current) => (current === rowKey ? undefined : current));
  };

  return (
    <ResponsiveLayer
      isOpen={isOpen}
      onClose={onClose}
      title="عمليات نقل فاشلة"
      size="lg"
      useScrollView={false}
      className="min-h-[200px]"
      testID="failed-transfers"
    >
      {failure !== undefined && (
        <Text role="alert" className="px-4 pb-2 text-error-600 text-xs">
          تعذّر تنفيذ الإجراء: {failure}
        </Text>
      )}
      {rows?.length === 0 && (
        <NonIdealState
          variant="compact"
          icon={stateIcon(FileCheck)}
          title="لا عمليات فاشلة"
          subtitle={
            unsentCount > 0
              ? `لم يصل إلى الخادم بعد: ${countFiles(unsentCount, numberFormatter.format)}`
              : 'كل الملفات وصلت بنجاح'
          }
          className="px-4"
        />
      )}
      <ResponsiveLayerScrollView contentContainerClassName="pb-4">
        {rows?.slice(0, drawnCount).map((row, index) => (
          <Row
            key={row.rowKey}
            row={row}
            isOdd={index % 2 === 1}
            isBusy={row.rowKey === busyKey}
            onRetry={() => run(row, retry)}
            onDiscard={() => run(row, discard)}
          />
        ))}
      </ResponsiveLayerScrollView>
    </ResponsiveLayer>
  );
}

/** The rows of the failed transfers; they are kept while the layer closes. */
const useFailedRows = (isOpen: boolean, failed: TransferSummary['failed']) => {
  const { db } = useSystem();
  const [rows, setRows] = useState<FailedTransferRow[]>();
  // Lets the effect read the newest list without depending on the array itself, which may be a new
  // one at each render though it holds the same transfers.
  const latest = useRef(failed);
  latest.current = failed;
  // One string for the set of failed transfers, which the effect can compare by value. Sorting
  // makes the same transfers in another order give the same string, so they aren't read again;
  // `map` has made a new array, so the summary's own isn't reordered.
  const shown = failed
    .map(({ fileId, kind }) => transferKey(fileId, kind))
    .sort()
    .join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: read again when other transfers have failed
  useEffect(() => {
    // Leaves the old rows as they are, so that the layer doesn't go empty while it closes.
    if (!isOpen) return;
    // Belongs to this run of the effect alone. When the list changes or the layer closes during a
    // read, the cleanup sets it and the late result is dropped; otherwise a slow older read could
    // overwrite a newer one.
    let isOver = false;
    void readFailedRows(db, latest.current).then((read) => !isOver && setRows(read));
    return () => {
      isOver = true;
    };
  }, [db, isOpen, shown]);
  return rows;
};

type RowProps = {
  row: FailedTransferRow;
  isOdd: boolean;
  isBusy: boolean;
  onRetry: () => void;
  onDiscard: () => void;
};

/**
 * The group is labelled with the file's name, which tells apart the equal buttons of different
 * rows. On a narrow screen the retry button loses its text, so both buttons carry their words in
 * `aria-label`. While the row is busy, both are disabled, so that a retry and a cancellation of
 * the same file can't overlap.
 */
function Row({ row: { name, kind, message, detail, thumbnail }, isOdd, isBusy, onRetry, onDiscard }: RowProps) {
  const isMobile = useIsMobile();
  return (
    <View
      role="group"
      aria-label={name}
      className={mergeClasses('min-h-14 flex-row items-center gap-3 px-4 py-2', isOdd && 'bg-background-50')}
    >
      <FileThumbnailBox source={thumbnail} iconSize="lg" />
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-1.5">
          <SensitiveText numberOfLines={1} className="shrink font-medium">
            {name}
          </SensitiveText>
          <Text className="shrink-0 text-typography-500 text-xs">({KINDS[kind]})</Text>
        </View>
        <Text className="text-error-600 text-xs">{message}</Text>
        {detail && (
          <Text numberOfLines={2} className="text-typography-500 text-xs">
            {detail}
          </Text>
        )}
      </View>
      <Button
        variant="outline"
        action="secondary"
        size="sm"
        aria-label="إعادة المحاولة"
        isDisabled={isBusy}
        onPress={onRetry}
        className={mergeClasses(isMobile && 'size-10 px-0')}
      >
        <ButtonIcon as={RotateCw} />
        {!isMobile && <ButtonText>إعادة المحاولة</ButtonText>}
      </Button>
      <Button
        variant="outline"
        action="negative"
        size="sm"
        aria-label="إلغاء النقل"
        isDisabled={isBusy}
        onPress={onDiscard}
        className={isMobile ? 'size-10 px-0' : 'px-2.5'}
      >
        <ButtonIcon as={FileX} />
      </Button>
    </View>
  );
}
