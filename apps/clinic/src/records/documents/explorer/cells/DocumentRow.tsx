/*
 * Draws one document as a row of the list, with a second line under its name. That line shows the
 * upload if there is one to report, else a download in progress, else the document's details.
 * Where there is room, treatment, date and size move from it into columns. Parts that aren't
 * controls let presses fall through to the button of `Cell`, and controls reach the explorer
 * through the cell actions. During a selection, a checkbox appears and the menu button goes.
 */
import CircleArrowDown from 'lucide-react-native/icons/circle-arrow-down';
import Play from 'lucide-react-native/icons/play';
import RotateCw from 'lucide-react-native/icons/rotate-cw';
import { type ComponentProps, memo } from 'react';
import { Pressable, View } from 'react-native';
import { CheckboxBox } from '#/components/Checkbox';
import { Icon } from '#/components/Icon';
import { WholeParts } from '#/components/lists/WholeParts';
import { ProgressBar } from '#/components/ProgressBar';
import { Text } from '#/components/Text';
import { formatBytes } from '#/library/files/formatBytes';
import { TransferStatus } from '#/library/files/vocabulary';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { DocumentThumbnail } from '#/records/documents/thumbnails/DocumentThumbnail';
import { describeDownloadView, isKeptHere } from '#/records/documents/transfers/describeDownloadView';
import { UPLOAD_ACTION_LABEL, uploadTooltip } from '#/records/documents/transfers/uploadView';
import { useEngineDownloadState } from '#/records/documents/transfers/useEngineTransfers';
import { TreatmentTeeth } from '#/records/treatments/TreatmentTeeth';
import { mergeClasses } from '#/utils/mergeClasses';
import { Cell } from './Cell';
import { CellName } from './CellName';
import { type CellProps, useCellActions } from './explorerCells';
import { MenuButton } from './MenuButton';
import { type Upload, useUpload } from './useUpload';

/**
 * Written out where the row has columns; elsewhere it is the label of the icon that takes its
 * place.
 */
const KEPT = 'متاح دون إنترنت';

type Props = CellProps & {
  isOdd: boolean;
  /** Whether there is room for columns beside the name. */
  hasColumns: boolean;
  /** Whether the page or the group's heading already names the treatment. */
  isTreatmentKnown: boolean;
  /** The day by which the documents are sorted. */
  date: string | null;
};

/** A document in the list: name, treatment, date and size. */
export const DocumentRow = memo(
  ({ document, isSelected, isRenaming, isOdd, hasColumns, isTreatmentKnown, date }: Props) => {
    const { size_bytes: size, treatment_id, treatment_name, treatment_tooth_ids: teeth } = document;
    const { locale } = useLocale();
    const shortDate = useShortDate();
    // Null once the upload has succeeded and while its state is unknown; the second line then
    // falls back to the download or the details.
    const upload = useUpload(document);
    const download = useEngineDownloadState(document.file_id);
    // `isArriving` matters only while `upload` is null, because the row tests the upload first.
    const { active: isArriving, progress } = describeDownloadView(download);
    // False means that a selection is running without this document, and undefined that none is
    // running. Testing `isSelected` for truth instead would take the checkbox away from unselected
    // rows.
    const isSelecting = isSelected !== undefined;
    const day = date ? shortDate(date) : undefined;
    // A size of 0 is treated like a missing one, so the row shows no size for it.
    const weight = size ? formatBytes(size, locale) : undefined;
    // Stays falsy where the treatment is already known from the page or heading, or where the
    // document has none. A treatment without a name gets a general word, so that the row still
    // shows that the document belongs to one.
    const treatment = !isTreatmentKnown && treatment_id && (treatment_name || 'معالجة');
    // Depends on `treatment`, so the teeth go whenever the treatment isn't shown and don't stand
    // alone in the row.
    const place = treatment && teeth.length > 0 && <TreatmentTeeth toothIdsArray={teeth} />;
    return (
      <Cell
        document={document}
        isSelected={isSelected}
        className={mergeClasses(
          'min-h-14 flex-row items-center gap-3 px-edge py-2 web:hover:bg-background-100',
          isOdd && 'bg-background-50',
          isSelected && 'bg-primary-100 web:hover:bg-primary-100',
        )}
        buttonClassName="web:focus-visible:-outline-offset-2"
      >
        {isSelecting && (
          <View pointerEvents="none">
            <CheckboxBox isChecked={isSelected} />
          </View>
        )}
        <View
          pointerEvents="none"
          className="size-10 items-center justify-center overflow-hidden rounded-md border border-outline-200 bg-background-100"
        >
          <DocumentThumbnail document={document} />
        </View>
        <View pointerEvents="box-none" className="min-w-0 flex-[2]">
          <CellName document={document} isRenaming={isRenaming} variant="list" className="font-medium" />
          {upload ? (
            <UploadLine document={document} upload={upload} />
          ) : isArriving ? (
            <TransferLine
              progress={progress}
              tone="positive"
              label="تقدّم التنزيل"
              words={download?.status === TransferStatus.Processing ? 'يجري تنزيل الملف' : 'بانتظار تنزيل الملف'}
            />
          ) : (
            <View pointerEvents="none">
              <WholeParts>
                {isKeptHere(download) && (hasColumns ? KEPT : <KeptMark />)}
                {!hasColumns && treatment}
                {!hasColumns && place}
                {!hasColumns && day}
                {!hasColumns && weight}
              </WholeParts>
            </View>
          )}
        </View>
        {hasColumns && (
          <View pointerEvents="none" className="flex-[3] flex-row items-center gap-4">
            {!isTreatmentKnown && (
              <View className="min-w-0 flex-1">
                <WholeParts textClassName="text-sm text-typography-700">
                  {treatment}
                  {place}
                </WholeParts>
              </View>
            )}
            <Text className="w-36 text-sm text-typography-700">{day}</Text>
            <View className="w-20 items-end">
              <Text className="text-sm text-typography-700">{weight}</Text>
            </View>
          </View>
        )}
        {!isSelecting && <MenuButton document={document} />}
      </Cell>
    );
  },
);

/** An upload's progress, or a button where it has failed or is paused. */
function UploadLine({ document, upload }: { document: ExplorerDocument; upload: Upload }) {
  const actions = useCellActions();
  const { status, action, progress } = upload;
  const isStuck = status === 'failed' || status === 'paused';
  // Both conditions are needed. A failed upload with the action 'none' gets the plain line below,
  // since a press could do nothing for it, and so does an upload that is under way, even if it
  // could be paused.
  if (isStuck && action !== 'none') {
    return (
      <Pressable
        role="button"
        hitSlop={{ top: 8, bottom: 16, left: 16, right: 16 }}
        onPress={() => actions.current.changeUpload(document, action)}
        testID="upload-action"
        className="flex-row items-center gap-1 self-start"
      >
        <Icon
          as={status === 'failed' ? RotateCw : Play}
          className={mergeClasses('size-3.5', status === 'failed' ? 'text-error-600' : 'text-typography-600')}
        />
        <Text className={mergeClasses('text-xs', status === 'failed' ? 'text-error-600' : 'text-typography-600')}>
          {UPLOAD_ACTION_LABEL[action]}
        </Text>
      </Pressable>
    );
  }
  // The progress is passed on only while uploading, so a pending upload shows its words without a
  // bar. The words are worked out again for the action 'none', instead of taking `upload.words`,
  // because a press on this line goes to the row and not to the upload.
  return (
    <TransferLine
      progress={status === 'uploading' ? progress : null}
      label="تقدّم الرفع"
      words={uploadTooltip(upload, 'none', upload.isLocal)}
    />
  );
}

type TransferLineProps = Pick<ComponentProps<typeof ProgressBar>, 'label' | 'tone'> & {
  /** Null while it is unknown, or the transfer hasn't begun. */
  progress: number | null;
  /**
   * If undefined, the text beside the bar is empty.
   */
  words: string | undefined;
};

/**
 * Compares with null and not for truth, so that a progress of 0 already shows the bar. The label
 * and tone in `bar` go to the progress bar unchanged, and are unused while there is none.
 */
const TransferLine = ({ progress, words, ...bar }: TransferLineProps) => (
  <View pointerEvents="none" className="flex-row items-center gap-2">
    {progress !== null && <ProgressBar value={progress} {...bar} className="h-1 w-20" />}
    <Text numberOfLines={1} className="min-w-0 shrink text-typography-500 text-xs">
      {words}
    </Text>
  </View>
);

/**
 * The icon has no text of its own, so the label on the view around it says what it means to screen
 * readers.
 */
const KeptMark = () => (
  <View role="img" aria-label={KEPT}>
    <Icon as={CircleArrowDown} className="size-3.5 text-typography-500" />
  </View>
);
