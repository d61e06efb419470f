/*
 * Draws one document as a tile of the grid, with marks over the corners of its thumbnail. The
 * checkbox takes the top start corner, the upload badge the top end, the marks for models and kept
 * files the bottom start and the menu button the bottom end, so they don't cover each other. The
 * upload and download parts read their transfer's state themselves, so a change in it renders them
 * again without the memoised tile around them. Layers without controls let presses through to the
 * button of `Cell`.
 */
import Box from 'lucide-react-native/icons/box';
import CircleArrowDown from 'lucide-react-native/icons/circle-arrow-down';
import { memo, useState } from 'react';
import { View } from 'react-native';
import { CheckboxBox } from '#/components/Checkbox';
import { TransferProgressBar } from '#/components/files/TransferProgressBar';
import { Icon, type IconComponent } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { DocumentThumbnail } from '#/records/documents/thumbnails/DocumentThumbnail';
import { describeDownloadView, isKeptHere } from '#/records/documents/transfers/describeDownloadView';
import { useEngineDownloadState } from '#/records/documents/transfers/useEngineTransfers';
import { mergeClasses } from '#/utils/mergeClasses';
import { mimeCategory } from '../order/documentGroups';
import { Cell } from './Cell';
import { CellName } from './CellName';
import type { CellProps } from './explorerCells';
import { MenuButton } from './MenuButton';
import { UploadBadge } from './UploadBadge';
import { useUpload } from './useUpload';

/** A document in the grid: its thumbnail, with the name below. */
export const GridCell = memo(({ document, isSelected, isRenaming }: CellProps) => {
  const isTouch = useIsTouch();
  // Stays false on touch screens, where the pointer handlers are left out, so the menu button
  // doesn't appear in the tile there.
  const [isHovered, setIsHovered] = useState(false);
  // False is a selection that leaves this document out, and it must still show an empty checkbox;
  // only undefined means that none is running.
  const isSelecting = isSelected !== undefined;
  // Keeps `UploadMarks` and `RemoteUploadNote` unmounted once the upload has succeeded. Otherwise
  // each finished tile would run `useUpload` twice, and with it the lookup of the session.
  const isOnItsWay = document.upload_status !== 'succeeded';
  return (
    <Cell
      document={document}
      isSelected={isSelected}
      onPointerEnter={isTouch ? undefined : () => setIsHovered(true)}
      onPointerLeave={isTouch ? undefined : () => setIsHovered(false)}
      className="min-w-0 flex-1"
      buttonClassName="rounded-lg"
    >
      <View
        pointerEvents="box-none"
        className={mergeClasses(
          'aspect-square rounded-lg border border-outline-200 bg-background-100',
          isSelected && 'outline-2 outline-primary-600',
        )}
      >
        <View pointerEvents="none" className="size-full items-center justify-center overflow-hidden rounded-lg">
          <DocumentThumbnail document={document} iconSize="xl" />
        </View>
        {isSelecting && (
          <View pointerEvents="none" className="absolute start-1.5 top-1.5">
            <CheckboxBox isChecked={isSelected} />
          </View>
        )}
        {isOnItsWay && <UploadMarks document={document} />}
        <Marks document={document} />
        {/* On hover, for people who don't think of the right click. Keyboards have a key for the menu. */}
        {isHovered && !isSelecting && (
          <MenuButton document={document} className="absolute end-1.5 bottom-1.5 bg-background-0" />
        )}
      </View>
      <View pointerEvents="box-none" className="px-0.5 pt-1.5">
        <CellName
          document={document}
          isRenaming={isRenaming}
          variant="grid"
          className={mergeClasses('text-center text-xs', isSelected && 'text-primary-800')}
        />
        {isOnItsWay && <RemoteUploadNote document={document} />}
      </View>
    </Cell>
  );
});

type Props = Pick<CellProps, 'document'>;

function UploadMarks({ document }: Props) {
  const upload = useUpload(document);
  // Possible although the document's row says that the upload isn't done: the engine's state may
  // not have been read yet, or the view made from it may already count as succeeded.
  if (!upload) return null;
  // The bar needs both the status 'uploading' and a known progress; in other states, such as
  // paused or failed, the badge alone tells how things stand.
  return (
    <>
      <View pointerEvents="box-none" className="absolute end-1.5 top-1.5">
        <UploadBadge document={document} upload={upload} />
      </View>
      <TransferProgressBar
        active={upload.status === 'uploading' && upload.progress !== null}
        progress={upload.progress}
        tone="upload"
      />
    </>
  );
}

/** Says why a document can't be opened yet: another device has still to upload it. */
function RemoteUploadNote({ document }: Props) {
  const upload = useUpload(document);
  // An upload from this device gets no note, as its badge already shows the state and offers the
  // action.
  if (!upload || upload.isLocal) return null;
  return (
    <View pointerEvents="none">
      <Text className="text-center text-typography-500 text-xs">{upload.words}</Text>
    </View>
  );
}

function Marks({ document }: Props) {
  const record = useEngineDownloadState(document.file_id);
  const { active, progress } = describeDownloadView(record);
  const isKept = isKeptHere(record);
  // Without a thumbnail, the icon in its place already says that it is a model.
  const isModel = document.thumbnail_width !== null && mimeCategory(document.mime_type, document.name) === 'model';
  // A kept model shows both marks side by side. With neither, their container is left out, but the
  // progress bar stays mounted and is switched by `active`.
  return (
    <>
      {(isModel || isKept) && (
        <View pointerEvents="none" className="absolute start-1.5 bottom-1.5 flex-row gap-1">
          {isModel && <Mark icon={Box} label="نموذج ثلاثي الأبعاد" />}
          {isKept && <Mark icon={CircleArrowDown} label="متاح دون إنترنت" />}
        </View>
      )}
      <TransferProgressBar active={active} progress={progress} tone="download" />
    </>
  );
}

/**
 * The label is the only text of a mark, so screen readers depend on it.
 */
const Mark = ({ icon, label }: { icon: IconComponent; label: string }) => (
  <View
    role="img"
    aria-label={label}
    className="size-6 items-center justify-center rounded-full bg-background-0 shadow-sm"
  >
    <Icon as={icon} className="size-3.5 text-typography-700" />
  </View>
);
